#include "game/level/boost/zen_boost_views.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "framework/flow/mono_service.h"
#include "framework/platform/feedback.h"
#include "framework/states/fsm.h"
#include "game/level/boost/zen_boost_feature.h"
#include "game/level/play/gameplay_controller.h"

namespace vantrel {

void ZenBoostPopupController::OnViewLoaded() {
    _progress = GetFeature<ZenBoostFeature>()->GetProgress();
    ZenBoostPopupView& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    const auto& icons = view._puAnimators;
    const auto turn = [&view](int i) {
        return view.PowerupsStartDelay + view.DelayBetweenPowerupAnimations * static_cast<float>(i);
    };
    // However many there are, they lie round the middle.
    const SceneObject& first = icons.front()->Object();
    const SceneObject& last = icons[static_cast<size_t>(std::max(_progress, 1)) - 1]->Object();
    const Vec3 middle{(first.LocalPosition().x + last.LocalPosition().x) / 2, 0, 0};
    for (int i = 0; i < static_cast<int>(icons.size()); ++i) {
        Animator& animator = *icons[static_cast<size_t>(i)];
        SceneObject& icon = animator.Object();
        icon.SetActive(i < _progress);
        if (i >= _progress) continue;
        icon.SetLocalPosition(icon.LocalPosition() - middle);
        animator.Pose("GiftIn", 0);
        tweens.DelayedCall(&animator, turn(i), [&animator] { animator.Play("GiftIn"); });
        Image& petal = *view._pies[static_cast<size_t>(i)];
        petal.SetAlpha(0);
        tweens.Fade(petal, 1, view._pieFadeDuration)->SetDelay(turn(i));
        tweens.DelayedCall(&view, turn(_progress + i) + view.PowerupsFlyDelay,
                           [this, i] { PlayPowerupFlyAnimation(i); });
    }
    Listen(GetService<MonoService>()->OnUpdate, [this](float) {
        bool& isSkipped = GetFeature<GameplayFeature>()->IsIntroSkipped;
        if (View()->Engine().input->HasAnyInputBegan() && !std::exchange(isSkipped, true)) View()->Close();
    });
    view._soundPlayer->PlaySound(_progress - 1);
}

void ZenBoostPopupController::PlayPowerupFlyAnimation(int powerUp) {
    Animator& animator = *View()->_puAnimators[static_cast<size_t>(powerUp)];
    SceneObject& icon = animator.Object();
    auto* feature = GetFeature<ZenBoostFeature>();
    const PowerUpButtonController* button = feature->ButtonOf(powerUp);
    if (!button) return View()->Close();
    animator.Play("GiftFly");
    View()
        ->Engine()
        .tweens->Move(icon, button->View()->Object().WorldPosition(), View()->PowerupFlyDuration)
        ->SetEase(View()->PowerupFlyCurve)
        ->OnComplete(WhileAlive([this, feature, powerUp, &icon, target = Ref(button->View()->Object())] {
            icon.SetActive(false);
            feature->InstantGrantPowerups(_granted, powerUp + 1);
            _granted = powerUp + 1;
            if (target) View()->Engine().tweens->PunchScale(*target, {0.2f, 0.2f}, 0.35f, 2);
            PlaySound(_granted == _progress ? "sfx_reveal" : "sfx_star");
            Vibrate(VibrationTarget::ZenBoostFreePowerUp);
            if (_granted == _progress) View()->Close();
        }));
}

/// Grants the power-ups that have not arrived yet.
void ZenBoostPopupController::OnPreClose() {
    GetFeature<ZenBoostFeature>()->InstantGrantPowerups(_granted, _progress);
}

void ZenBoostInfoPopupController::OnViewLoaded() {
    const int progress = GetFeature<ZenBoostFeature>()->GetProgress();
    for (size_t i = 0; i < View()->_tiers.size(); ++i)
        View()->_tiers[i]->SetActive(static_cast<int>(i) < progress);
}

BaseController* ZenBoostProgressView::CreateController(BaseController& parent) {
    return &parent.CreateOver<ZenBoostProgressController>(*this);
}

void ZenBoostProgressController::OnViewLoaded() {
    auto* feature = GetFeature<ZenBoostFeature>();
    Listen(feature->OnProgressUpdate, [this] { Refresh(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState&) { Refresh(); });
    Listen(View()->_button, [feature] { feature->ShowZenBoostInfoPopup(); });
    Refresh();
}

void ZenBoostProgressController::Refresh() {
    const auto* feature = GetFeature<ZenBoostFeature>();
    View()->Object().SetActive(feature->IsEnabled());
    for (size_t i = 0; i < View()->_progressPies.size(); ++i)
        View()->_progressPies[i]->SetActive(static_cast<int>(i) < feature->GetProgress());
}

}  // namespace vantrel
