#include "game/lobby/garden/scene_effects.h"

#include "engine/animation/tweens.h"
#include "engine/scene/engine.h"

namespace vantrel {

void UnderwaterSceneView::OnEnable() {
    const Canvas* root = nullptr;
    for (const SceneObject* above = &Object(); above; above = above->Parent()) {
        if (const auto* canvas = above->Get<Canvas>()) root = canvas;
    }
    if (root) _effectCanvas->SetSorting(root->Layer(), root->Order());
}

void SceneTrailView::OnStart() {
    _fxTrail->SetActive(false);
    _fxBurst->SetActive(false);
}

void SceneTrailView::PlayTrail(const SceneObject& start, const SceneObject& target, float progress) {
    OnStart();
    SceneObject& parent = *Object().Parent();
    const Box bar = target.Rect()->LocalBox();
    const Vec2 end{bar.min.x + (bar.max.x - bar.min.x) * progress, (bar.min.y + bar.max.y) / 2};
    const auto here = [&parent](Vec2 world) {
        const Vec2 local = parent.ToLocal(world);
        return Vec3{local.x, local.y, 0};
    };
    Object().SetLocalPosition(here(start.Rect()->WorldCenter()));
    const Vec3 place = here(target.ToWorld(end));
    Tweens& tweens = *Engine().tweens;
    tweens.DelayedCall(this, _animationDelay, [this, &tweens, place] {
        _fxTrail->SetActive(true);
        tweens.JumpLocal(Object(), place, _curveMove, _moveTime)
            ->SetEase(_moveEasing)
            ->OnComplete([this, &tweens] {
                _fxBurst->SetActive(true);
                tweens.DelayedCall(this, _burstTime, [this] { OnComplete.Raise(); });
            });
    });
}

void SceneTooltipView::Show(Vec2 place) {
    Object().SetActive(true);
    Object().SetLocalPosition({place.x, place.y, 0});
    In();
    _tweens.Register(Engine().tweens->DelayedCall(this, _disappearIn, [this] { Out(); }));
}

}  // namespace vantrel
