#pragma once

#include <optional>

#include "framework/popups/popup_controller.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/goods/shop/try_button_view.h"
#include "game/level/play/level_play.h"
#include "game/pastimes/daily/daily_challenge_feature.h"

namespace vantrel {

/// How a daily challenge ended. What it brought waits in the player's record until they see it arrive.
struct DailyChallengeOutcome {
    Items reward;
    int64_t seconds = 0;                 ///< that a win took
    std::optional<StoppedBy> stoppedBy;  ///< none for a win
};

class DailyChallengeCompletePopupView : public BasePopupView {
public:
    Ref<ExtendedText> _timeText;
    Ref<PackageViewV2> _rewardsView;
    Ref<ExtendedButton> _claimButton, _watchAdButton;

    BOOST_DESCRIBE_CLASS(DailyChallengeCompletePopupView, (BasePopupView),
                         (_timeText, _rewardsView, _claimButton, _watchAdButton), (), ())
};

class DailyChallengeCompletePopupController : public BasePopupController<DailyChallengeCompletePopupView> {
public:
    explicit DailyChallengeCompletePopupController(DailyChallengeOutcome outcome)
        : _outcome(std::move(outcome)) {
        DefaultAssetName = "DailyChallengeCompletePopup";
    }

protected:
    void OnViewLoaded() override;

private:
    void OnClaimButtonClick();

    DailyChallengeOutcome _outcome;
    bool _isClosing = false;
};

class DailyChallengeOverPopupView : public BasePopupView {
public:
    Ref<ExtendedText> _outOfSpace;  ///< or a bomb went off
    Ref<SceneObject> _outOfTime, _rewardsGroup;
    Ref<SceneObject> _comfort;  ///< when nothing was won
    Ref<PackageViewV2> _packageView;
    Ref<TryButtonView> _playButton;
    Ref<ExtendedButton> _homeButton;

    BOOST_DESCRIBE_CLASS(DailyChallengeOverPopupView, (BasePopupView),
                         (_outOfSpace, _outOfTime, _rewardsGroup, _comfort, _packageView, _playButton,
                          _homeButton),
                         (), ())
};

class DailyChallengeOverPopupController : public BasePopupController<DailyChallengeOverPopupView> {
public:
    explicit DailyChallengeOverPopupController(DailyChallengeOutcome outcome) : _outcome(std::move(outcome)) {
        DefaultAssetName = "DailyChallengeOverPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    void ShowWhatWaits();
    void ShowTry();
    void StartCurrencyAnim(std::function<void()> next);

    DailyChallengeOutcome _outcome;
    DailyTry _offered;
    bool _isCollecting = false;
};

}  // namespace vantrel
