#pragma once

#include "engine/animation/tween.h"
#include "engine/ui/layout_group.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

class ISummaryWidget;

class EndGameSummaryView : public BasePopupView {
public:
    Ref<ExtendedText> _motivationalText, _levelTxt;
    Ref<ExtendedButton> _continueButton;
    Ref<ExtendedButton> _skipButton;  ///< the whole screen
    Ref<SceneObject> _buttonText;     ///< says so
    Ref<PackageViewV2> _rewards;
    Ref<SceneObject> _frame;       ///< grows with what is told
    Ref<LayoutGroup> _progress;    ///< the widgets, one below the other
    float _nextLevelDelay = 0.3f;  ///< from when the reward flies, for who plays on

    BOOST_DESCRIBE_CLASS(EndGameSummaryView, (BasePopupView),
                         (_motivationalText, _levelTxt, _continueButton, _skipButton, _buttonText, _rewards,
                          _frame, _progress, _nextLevelDelay),
                         (), ())
};

/// The summary of a won level: the reward, and then, widget by widget, how the level brings the player's
/// events forward. When all has been told, a tap anywhere leads on; before that, it shows the rest at once.
///
/// On the way home it stays open, and hands over the reward when the lobby asks for it.
class EndGameSummaryController : public BasePopupController<EndGameSummaryView> {
public:
    explicit EndGameSummaryController(LevelCompletePopupData data) : _popupData(std::move(data)) {
        DefaultAssetName = "EndGameSummaryPopup";
    }

    /// Lets the rewards fly to the counters that are on the screen, and closes the summary.
    void FlyRewards();

protected:
    void OnViewLoaded() override;
    void OnInTransitionComplete() override;
    void OnPreClose() override;

private:
    struct Widget {
        ISummaryWidget* story;
        SceneObject* object;
    };

    void PrepareWidgets();
    /// Shows a widget, for which the card makes room.
    void Reveal(const Widget& widget, std::function<void()> onComplete);
    /// The height of the card with all widgets that show.
    float FrameHeight() const;
    /// The card grows downwards: its ribbon stays where it is while somebody reads it.
    void SetFrameHeight(float height);
    void OnContinueClick();
    void SkipAnimations();
    void SetTapToContinue();
    /// Goes on, once the player wants to and no advertisement is due.
    void TryGoOn();

    const LevelCompletePopupData _popupData;
    std::vector<Widget> _widgets;
    float _emptyHeight = 0, _top = 0;  ///< of the card
    TweenPtr _growth;                  ///< of the card, too
    OperationsQueue::Ptr _animationsOP;
    bool _isEGSAnimationCompleted = false, _egsSkipped = false;
    bool _isLeaving = false, _isAdDue = false, _isFlying = false, _isAtHome = false;
};

}  // namespace vantrel
