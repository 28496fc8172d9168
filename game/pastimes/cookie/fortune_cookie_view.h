#pragma once

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/pastimes/cookie/cookie_game.h"

namespace vantrel {

/// One cookie on the tray. It breaks in two, and shows what was in it: a reward, or the cat's paw.
class FortuneCookieView : public BaseView {
public:
    Ref<ExtendedButton> _button;

    /// Lays a whole cookie, which falls onto the tray.
    void Lay(const CookieGame::Cookie& content, bool isGolden, float delay);
    /// Breaks the cookie for the player. In a golden round its reward then counts up to the double.
    void PlayRewardAnimation();
    /// Lets the cookie fall open by itself, since the player has taken another one.
    void PlayMissAnimation();
    void HideCookie();
    /// Lets the reward fly from the open cookie, above all that lies on `layer`.
    void FlyRewardToPosition(SceneObject& layer, const SceneObject& target, std::function<void()> onLanded);
    /// Shows testers what is in a whole cookie, or hides it again.
    void ToggleDebugReward();

private:
    void Open(const char* clip, float delay);

    Ref<Animator> _animator;
    Ref<Image> _left, _right;
    const Sprite *_plain = nullptr, *_golden = nullptr;
    Ref<SceneObject> _badLuckContainer, _double;
    Ref<PackageViewV2> _reward, _debugReward;
    Ref<ParticleSystem> _crumbs;
    float _doubleCurrencyDelay = 0.5f, _doubleCurrencyDuration = 0.7f;  ///< of a golden cookie that is open
    float _rewardFlyDuration = 0.5f;

    CookieGame::Cookie _content;
    bool _isGolden = false;

    BOOST_DESCRIBE_CLASS(FortuneCookieView, (BaseView), (_button), (),
                         (_animator, _left, _right, _plain, _golden, _badLuckContainer, _double, _reward,
                          _debugReward, _crumbs, _doubleCurrencyDelay, _doubleCurrencyDuration,
                          _rewardFlyDuration))
};

}  // namespace vantrel
