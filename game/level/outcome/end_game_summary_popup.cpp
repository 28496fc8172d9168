#include "game/level/outcome/end_game_summary_popup.h"

#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/flow/mono_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/occasions/summary_widget.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/level/outcome/level_complete_feature.h"
#include "game/level/outcome/summary_records.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

void EndGameSummaryController::OnViewLoaded() {
    EndGameSummaryView& view = *View();
    const auto& praise = GetFeature<LevelCompleteFeature>()->EndGameSummaryConfig()._motivationalTexts;
    if (_popupData.HasTilesLeft)  // nobody wants to be praised for a full rack
        view._motivationalText->Translate("Coin rush");
    else if (!praise.empty())
        view._motivationalText->Translate(view.Engine().decoration->GetRandom(praise));
    view._levelTxt->Translate("Level {0} complete",
                              std::vector<std::string>{std::to_string(_popupData.Level)});
    view._rewards->DealAndCount(_popupData.Reward);
    view._continueButton->Object().SetActive(false);
    view._buttonText->SetActive(false);
    PrepareWidgets();
    Listen(view._continueButton, [this] { OnContinueClick(); });
    Listen(view._skipButton, [this] { OnContinueClick(); });
}

void EndGameSummaryController::PrepareWidgets() {
    _emptyHeight = View()->_frame->Rect()->Size().y;
    for (auto* controller : Container().GetChildControllersByType<ViewControllerCore>()) {
        auto* widget = dynamic_cast<ISummaryWidget*>(controller);
        if (!widget) continue;
        SceneObject& object = controller->GetBaseView()->Object();
        const bool hasNews = widget->Prepare();
        if (hasNews) _widgets.push_back({widget, &object});
        object.SetActive(hasNews);
    }
    // More than a few only fit between the counters and the end of the screen if they stand closer together.
    constexpr size_t few = 6;
    if (_widgets.size() > few) View()->_progress->SetSpacing({0, 6});
    _top = View()->_frame->Rect()->AnchoredPosition().y + FrameHeight() / 2;
    for (const Widget& widget : _widgets) widget.object->SetActive(false);
    SetFrameHeight(_emptyHeight);
}

void EndGameSummaryController::OnInTransitionComplete() {
    if (_egsSkipped || _isLeaving || _animationsOP) return;
    _animationsOP = CreateOperationQueue();
    for (const Widget& widget : _widgets) {
        const auto play = [this, &widget](Done done) {
            Reveal(widget, [&widget, done] { widget.story->PlayAnimation(done); });
        };
        widget.story->PlaysWithPrevious() ? _animationsOP->And("Summary: Play", play)
                                          : _animationsOP->Then("Summary: Play", play);
    }
    _animationsOP->Finally([this](const Result&) {
        if (!_isEGSAnimationCompleted) SetTapToContinue();
        _isAdDue = true;
        GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::PostGame, WhileAlive([this] {
                                                       _isAdDue = false;
                                                       TryGoOn();
                                                   }));
    });
    _animationsOP->Run("EGS Play Animations");
}

void EndGameSummaryController::Reveal(const Widget& widget, std::function<void()> onComplete) {
    constexpr float time = 0.22f;
    widget.object->SetActive(true);
    if (_growth) _growth->Kill();
    SceneObject& frame = *View()->_frame;
    _growth = View()->Engine().tweens->To(
        &frame, [&frame] { return frame.Rect()->Size().y; }, [this](float height) { SetFrameHeight(height); },
        FrameHeight(), time);
    _growth->SetEase(Ease::OutCubic);
    // Some are folded up and open by themselves.
    if (widget.object->LocalScale().x == 0) return onComplete();
    widget.object->SetLocalScale(0);
    View()
        ->Engine()
        .tweens->Scale(*widget.object, 1, time)
        ->SetEase(Ease::OutBack)
        ->SetDelay(time / 3)  // or it would begin below the card
        ->OnComplete(WhileAlive([this, onComplete] {
            if (!_egsSkipped) onComplete();
        }));
}

float EndGameSummaryController::FrameHeight() const {
    return _emptyHeight + View()->_progress->PreferredSize().y;
}

void EndGameSummaryController::SetFrameHeight(float height) {
    RectTransform& frame = *View()->_frame->Rect();
    frame.SetSize({frame.Size().x, height});
    frame.SetAnchoredPosition({frame.AnchoredPosition().x, _top - height / 2});
}

void EndGameSummaryController::OnContinueClick() {
    const auto* settings = GetFeature<GameContentFeature>()->Settings(&SummarySettings::endGameSummary);
    if (_isEGSAnimationCompleted) {
        _isLeaving = true;
        View()->_continueButton->SetInteractable(false);
        View()->_buttonText->SetActive(false);
        return TryGoOn();
    }
    if (settings && settings->enableTapToSkip) SkipAnimations();
}

void EndGameSummaryController::SkipAnimations() {
    _egsSkipped = true;
    if (_animationsOP) _animationsOP->Cancel();
    for (const Widget& widget : _widgets) {
        View()->Engine().tweens->KillTarget(*widget.object);
        widget.object->SetActive(true);
        widget.object->SetLocalScale(1);
    }
    // The card and all that is on it jump to their final places, for whatever is shown over them now.
    if (_growth) _growth->Kill();
    SetFrameHeight(FrameHeight());
    View()->_progress->Rebuild();
    for (const Widget& widget : _widgets) widget.story->PlayAnimationInstantly();
    SetTapToContinue();
}

void EndGameSummaryController::SetTapToContinue() {
    constexpr float time = 0.3f;
    _isEGSAnimationCompleted = true;
    Debounce();  // a second quick tap was to skip, not to leave what it has brought up
    View()->_buttonText->SetActive(true);
    SceneObject& button = View()->_continueButton->Object();
    button.SetActive(true);
    button.SetLocalScale(0);
    View()->Engine().tweens->Scale(button, 1, time)->SetEase(Ease::OutBack);
}

void EndGameSummaryController::TryGoOn() {
    if (!_isLeaving || _isAdDue || _isAtHome) return;
    auto* feature = GetFeature<LevelCompleteFeature>();
    _isAtHome = feature->GoHomeAfterLevelComplete();
    _isAtHome ? feature->GoHomeWithSummary(_egsSkipped) : FlyRewards();
}

void EndGameSummaryController::FlyRewards() {
    if (std::exchange(_isFlying, true)) return;
    const auto pay = [feature = GetFeature<LevelCompleteFeature>()] {
        feature->DepositLevelCompleteReward();
    };
    const auto close = WhileAlive([this] { View()->Close(); });
    if (_isAtHome) return CollectReward(_popupData.Reward, *View()->_rewards, pay, close);
    // The next board comes while the last coins are still on their way.
    CollectReward(_popupData.Reward, *View()->_rewards, pay, [] {});
    View()->Engine().tweens->DelayedCall(View(), View()->_nextLevelDelay, close);
}

void EndGameSummaryController::OnPreClose() {
    auto* feature = GetFeature<LevelCompleteFeature>();
    feature->DepositLevelCompleteReward();
    if (_isAtHome) return;
    // In the next frame, when the popup has ended completely.
    GetService<MonoService>()->WaitForUpdateFrames(
        1, [feature, isSkipped = _egsSkipped] { feature->Continue(isSkipped); });
}

}  // namespace vantrel
