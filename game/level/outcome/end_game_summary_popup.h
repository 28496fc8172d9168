#pragma once

#include "engine/ui/layout_group.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/reward_cards_view.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

class ISummaryWidget;

class EndGameSummaryView : public BasePopupView {
public:
    Ref<ExtendedText> _motivationalText, _levelTxt;
    Ref<ExtendedButton> _continueButton;
    Ref<ExtendedButton> _skipButton;  ///< the whole screen
    Ref<RewardCardsView> _rewards;
    Ref<SceneObject> _frame;     ///< grows with what there is to tell
    Ref<LayoutGroup> _progress;  ///< the widgets, one below the other

    BOOST_DESCRIBE_CLASS(EndGameSummaryView, (BasePopupView),
                         (_motivationalText, _levelTxt, _continueButton, _skipButton, _rewards, _frame,
                          _progress),
                         (), ())
};

/// The summary of a won level: the reward, and then, widget by widget, how the level brings the player's
/// events forward. The way on opens when all has been told; whoever does not want to wait taps.
class EndGameSummaryController : public BasePopupController<EndGameSummaryView> {
public:
    explicit EndGameSummaryController(LevelCompletePopupData data) : _data(std::move(data)) {
        DefaultAssetName = "EndGameSummaryPopup";
    }

protected:
    void OnViewLoaded() override;
    void OnInTransitionComplete() override;
    void OnPreClose() override;

private:
    void PrepareWidgets();
    void SkipAnimations();
    void OpenWayOn();
    void FlyRewards();

    const LevelCompletePopupData _data;
    std::vector<ISummaryWidget*> _widgets;
    OperationsQueue::Ptr _animations;
    bool _isTold = false, _isSkipped = false, _isLeaving = false;
};

}  // namespace vantrel
