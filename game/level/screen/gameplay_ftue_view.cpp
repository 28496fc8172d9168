#include "game/level/screen/gameplay_ftue_view.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

constexpr float HoleCloseTime = 0.15f;      ///< before its tile has left
constexpr float FirstMoveDelay = 1.5f;      ///< to read what the friend says
constexpr Vec3 FingerTip{0.5f, -0.75f, 0};  ///< the hand's middle lies there from what it taps

}  // namespace

void GameplayFTUEView::PlayFTUEAnimation(std::vector<Ref<SceneObject>> tiles,
                                         std::function<void(size_t)> onTap, std::function<void()> onEnd) {
    Stop();
    Tweens& tweens = *Engine().tweens;
    Object().SetActive(true);
    _canvasGroup->SetAlpha(0);
    _canvasGroup->SetBlocksTouches(true);
    tweens.Fade(*_canvasGroup, 1, _fadeTime);
    _character->SetActive(true);
    _character->SetLocalScale(0);
    tweens.Scale(*_character, 1, 0.7f)->SetEase(Ease::OutBack)->SetDelay(0.5f);
    FadeHelpers(0, 0.5f);
    _text->Translate("Match three to clear them. Watch!");
    float time = _fadeTime;
    for (size_t i = 0; i < tiles.size(); ++i) {
        const Ref<SceneObject>& tile = tiles[i];
        if (i == 0) {
            _shown = tile;
            _hole->SetLocalScale(1);
        } else {
            tweens.DelayedCall(this, time, [this, &tweens, tile] {
                tweens.Move(*_hole, tile->WorldPosition(), _moveTime)
                    ->SetEase(_easing)
                    ->OnComplete([this, tile] { _shown = tile; });
                tweens.Scale(*_hole, 1, _moveTime)->SetEase(Ease::InQuad);
            });
        }
        const float start = time + (i == 0 ? FirstMoveDelay : _handHoleDelay);
        tweens.DelayedCall(this, start, [this, &tweens, tile] {
            tweens.Move(*_hand, tile->WorldPosition() + FingerTip, _moveTime)->SetEase(_easing);
        });
        tweens.DelayedCall(this, start + _moveTime, [this, &tweens, onTap, i] {
            tweens.PunchScale(*_hand, {-0.2f, -0.2f}, 0.25f, 2);
            tweens.Scale(*_hole, 0, HoleCloseTime);
            _shown = {};
            onTap(i);
        });
        time = start + _moveTime + _tapDelay;
    }
    tweens.DelayedCall(this, time, [this, onEnd = std::move(onEnd)] {
        PlayFinalAnimation();
        onEnd();
    });
}

void GameplayFTUEView::OnLayout() {
    if (_shown) _hole->SetWorldPosition(_shown->WorldPosition());
}

void GameplayFTUEView::PlayFinalAnimation() {
    Tweens& tweens = *Engine().tweens;
    _canvasGroup->SetBlocksTouches(false);
    tweens.Fade(*_canvasGroup, 0, _fadeTime);
    _text->Translate("Now it’s your turn!");
    tweens.Scale(*_character, 0, 0.5f)->SetEase(Ease::InBack)->SetDelay(_finishDelay)->OnComplete([this] {
        Object().SetActive(false);
    });
    FadeHelpers(1, _finishDelay + 0.5f);
}

void GameplayFTUEView::FadeHelpers(float alpha, float delay) {
    if (_helpers) Engine().tweens->Fade(*_helpers, alpha, _fadeTime)->SetDelay(delay);
}

void GameplayFTUEView::Stop() {
    _shown = {};
    Tweens& tweens = *Engine().tweens;
    tweens.KillTarget(*this);
    tweens.KillTarget(*_canvasGroup);
    for (const auto& object : {_hand, _hole, _character}) tweens.KillTarget(*object);
    if (_helpers) {
        tweens.KillTarget(*_helpers);
        _helpers->SetAlpha(1);
    }
    Object().SetActive(false);
}

}  // namespace vantrel
