#include "game/level/outcome/end_game_summary_popup.h"

#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/flow/mono_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/milestones/summary_widget.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/level/outcome/level_complete_feature.h"
#include "game/level/outcome/summary_records.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

void EndGameSummaryController::OnViewLoaded() {
    constexpr const char* praise[] = {"Well done!", "Wonderful!", "Beautiful!", "Splendid!"};
    EndGameSummaryView& view = *View();
    view._motivationalText->Translate(view.Engine().decoration->OneOf(praise));
    view._levelTxt->Translate("Level {0} complete", std::vector<std::string>{std::to_string(_data.Level)});
    view._rewards->Deal(_data.Reward);
    PrepareWidgets();
    Listen(view._continueButton, [this] { FlyRewards(); });
    Listen(view._skipButton, [this] {
        const auto& settings =
            GetFeature<GameContentFeature>()->Content(&SummarySettings::endGameSummary).data;
        if (settings && settings->enableTapToSkip) SkipAnimations();
    });
}

void EndGameSummaryController::PrepareWidgets() {
    for (auto* controller : Container().GetChildControllersByType<ViewControllerCore>()) {
        auto* widget = dynamic_cast<ISummaryWidget*>(controller);
        if (!widget) continue;
        const bool isShown = widget->Prepare();
        controller->GetBaseView()->Object().SetActive(isShown);
        if (isShown) _widgets.push_back(widget);
    }
    if (_widgets.empty()) {
        _isTold = true;
        return;
    }
    RectTransform& frame = *View()->_frame->Rect();
    frame.SetSize(frame.Size() + Vec2{0, View()->_progress->PreferredSize().y});
    View()->_continueButton->Object().SetActive(false);
}

void EndGameSummaryController::OnInTransitionComplete() {
    if (_isSkipped || _isLeaving || _animations) return;
    _animations = CreateOperationQueue();
    for (ISummaryWidget* widget : _widgets)
        _animations->Then("Summary: Play", [widget](Done done) { widget->Play(std::move(done)); });
    _animations->Finally([this](const Result&) {
        if (!_isTold) OpenWayOn();
        GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::PostGame);
    });
    _animations->Run("EGS Play Animations");
}

void EndGameSummaryController::SkipAnimations() {
    if (_isTold) return;
    _isSkipped = true;
    if (_animations) _animations->Cancel();
    for (ISummaryWidget* widget : _widgets) widget->Skip();
    OpenWayOn();
}

void EndGameSummaryController::OpenWayOn() {
    constexpr float time = 0.3f;
    _isTold = true;
    SceneObject& button = View()->_continueButton->Object();
    button.SetActive(true);
    button.SetLocalScale(0);
    View()->Engine().tweens->Scale(button, 1, time)->SetEase(Ease::OutBack);
}

void EndGameSummaryController::FlyRewards() {
    if (std::exchange(_isLeaving, true)) return;
    EndGameSummaryView& view = *View();
    view._continueButton->SetInteractable(false);
    const auto pay = [feature = GetFeature<LevelCompleteFeature>()] { feature->DepositPendingReward(); };
    CollectReward(_data.Reward, *view._rewards, pay, WhileAlive([this] { View()->Close(); }));
}

void EndGameSummaryController::OnPreClose() {
    GetFeature<LevelCompleteFeature>()->DepositPendingReward();
    // Not from within the popup's own end.
    GetService<MonoService>()->WaitForUpdateFrames(
        1, [feature = GetFeature<LevelCompleteFeature>(), isSkipped = _isSkipped] {
            feature->Continue(isSkipped);
        });
}

}  // namespace vantrel
