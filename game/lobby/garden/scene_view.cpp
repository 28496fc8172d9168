#include "game/lobby/garden/scene_view.h"

#include <algorithm>

#include "engine/animation/clip_player.h"
#include "engine/animation/tweens.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"

namespace vantrel {

float SceneItemView::Reveal() {
    float seconds = 0;
    for (SceneItemView* part : Object().TryGetComponentFromAnyParent<SceneView>()->Items()) {
        if (part->_itemId == _itemId) seconds = std::max(seconds, part->PlayClip());
    }
    return seconds;
}

float SceneItemView::PlayClip() {
    auto* player = Object().Get<ClipPlayer>();
    if (!player) player = &Object().Add<ClipPlayer>();
    Object().SetActive(true);
    player->Play(_clip);
    return player->Loops() ? 0 : player->Length();
}

SceneView* SceneView::Create(ControllerFactory& factory, int sceneId, SceneObject* parent) {
    auto* scene = factory.CreateView<SceneView>("scene_view_" + std::to_string(sceneId), parent);
    return scene ? scene : factory.CreateView<SceneView>("default_scene_view", parent);
}

SceneItemView* SceneView::Find(int itemId) const {
    for (SceneItemView* item : Items()) {
        if (item->_itemId == itemId) return item;
    }
    return nullptr;
}

void SceneView::HideItems(float seconds) {
    Tweens& tweens = *Engine().tweens;
    for (SceneItemView* item : Items()) {
        SceneObject& object = item->Object();
        auto* group = object.Get<CanvasGroup>();
        if (!group) group = &object.Add<CanvasGroup>();
        tweens.KillTarget(*group);
        const auto fade = tweens.Fade(*group, 0, seconds)->OnComplete([group] {
            group->Object().SetActive(false);
            group->SetAlpha(1);
        });
        if (seconds <= 0) fade->Complete();
    }
}

void SceneView::Fade(bool isShown, float seconds, std::function<void()> onComplete) {
    auto& group = *Object().Get<CanvasGroup>();
    Tweens& tweens = *Engine().tweens;
    tweens.KillTarget(group);
    if (isShown) Object().SetActive(true);
    const auto fade = tweens.Fade(group, isShown ? 1 : 0, seconds)
                          ->SetEase(Ease::InOutSine)
                          ->OnComplete([this, isShown, onComplete = std::move(onComplete)] {
                              if (!isShown) Object().SetActive(false);
                              if (onComplete) onComplete();
                          });
    if (seconds <= 0) fade->Complete();
}

}  // namespace vantrel
