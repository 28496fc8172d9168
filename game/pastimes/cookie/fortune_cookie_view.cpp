#include "game/pastimes/cookie/fortune_cookie_view.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/rewards/on_screen.h"

namespace vantrel {

void FortuneCookieView::Lay(const CookieGame::Cookie& content, bool isGolden, float delay) {
    _content = content;
    _isGolden = isGolden;
    for (const auto& half : {_left, _right}) half->SetSprite(isGolden ? _golden : _plain);
    _reward->Object().SetActive(!content.isBadLuck);
    _badLuckContainer->SetActive(content.isBadLuck);
    _double->SetActive(false);
    _debugReward->Object().SetActive(false);
    if (!content.isBadLuck) _reward->Show(content.items);
    Engine().tweens->KillTarget(*this);
    _animator->Pose("In", 0);
    Engine().tweens->DelayedCall(this, delay, [this] {
        _animator->Play("In");
        PlaySound("sfx_tile_board", 0.3f);
    });
}

void FortuneCookieView::Open(const char* clip, float delay) {
    _debugReward->Object().SetActive(false);
    _animator->Play(clip);
    Engine().tweens->DelayedCall(this, delay, [this] { _crumbs->Play(); });
    if (!_isGolden || _content.isBadLuck) return;
    Engine().tweens->DelayedCall(this, delay + _doubleCurrencyDelay, [this] {
        _reward->DoubleRewardsAnimation(_content.items * 2, _doubleCurrencyDuration);
        _double->SetActive(true);
        _double->SetLocalScale(0);
        Engine().tweens->Scale(*_double, 1, 0.35f)->SetEase(Ease::OutBack);
        // Beside the doubled amount, it would promise twice as much again.
        Engine().tweens->Scale(*_double, 0, 0.2f)->SetDelay(_doubleCurrencyDuration);
    });
}

void FortuneCookieView::PlayRewardAnimation() {
    constexpr float untilItBreaks = 0.3f;  // as in the clip
    Object().SetSiblingIndex(-1);
    Open("Win", untilItBreaks);
    PlaySound("sfx_cookies_crack", untilItBreaks);
    Engine().tweens->DelayedCall(this, untilItBreaks, [] { Vibrate(VibrationTarget::FortuneCookieOpen); });
    if (_content.isBadLuck) return;
    PlaySound(_content.isSpecial ? "sfx_cookies_reward_special" : "sfx_cookies_reward_normal", untilItBreaks);
    if (_isGolden) PlaySound("sfx_cookies_reward_double", untilItBreaks + 0.5f);
}

void FortuneCookieView::PlayMissAnimation() { Open("Miss", 0.1f); }

void FortuneCookieView::HideCookie() { _animator->Play("Out"); }

void FortuneCookieView::FlyRewardToPosition(SceneObject& layer, const SceneObject& target,
                                            std::function<void()> onLanded) {
    constexpr float landedScale = 0.45f;
    SceneObject& flying = CopyOnto(layer, _reward->Object());
    _reward->Object().SetActive(false);
    _double->SetActive(false);
    Tweens& tweens = *Engine().tweens;
    tweens.Scale(flying, flying.LocalScale() * landedScale, _rewardFlyDuration)->SetEase(Ease::InQuad);
    tweens.Move(flying, target.WorldPosition(), _rewardFlyDuration)
        ->SetEase(Ease::InBack)
        ->OnComplete([&flying, onLanded = std::move(onLanded)] {
            flying.Destroy();
            onLanded();
        });
}

void FortuneCookieView::ToggleDebugReward() {
    SceneObject& shown = _debugReward->Object();
    shown.SetActive(!shown.IsActiveSelf());
    _debugReward->Show(_content.items);
}

}  // namespace vantrel
