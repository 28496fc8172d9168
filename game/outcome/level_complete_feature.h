#pragma once

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/localized_text.h"
#include "game/play/gameplay_feature.h"
#include "game/rewards/currency_chip_view.h"

namespace vantrel {

struct LevelCompleteFeatureConfig : BaseFeatureConfig {
    int GoHomeFromLevel = 6;  ///< winning it leads to the lobby, the earlier ones lead on
};
BOOST_DESCRIBE_STRUCT(LevelCompleteFeatureConfig, (BaseFeatureConfig), (GoHomeFromLevel))

/// After a won level: the summary, the reward, and the way on or home.
class LevelCompleteFeature : public BaseFeature {
public:
    bool GoHomeAfterLevelComplete() const;
    /// Pays what the player has earned and not got yet. A reward is paid once, whatever happens in between.
    void DepositPendingReward();
    void Continue();

    void Dispose() override { _subscriptions.clear(); }

protected:
    void Initialize() override;

private:
    Subscriptions _subscriptions;
};

class EndGameSummaryView : public BasePopupView {
public:
    Ref<ExtendedText> _levelTxt;
    Ref<ExtendedButton> _continueButton;
    Ref<CurrencyChipView> _coins, _clovers;
    Ref<SceneObject> _coinCard, _cloverCard;
    Ref<Label> _coinAmount, _cloverAmount;

    BOOST_DESCRIBE_CLASS(EndGameSummaryView, (BasePopupView),
                         (_levelTxt, _continueButton, _coins, _clovers, _coinCard, _cloverCard, _coinAmount,
                          _cloverAmount),
                         (), ())
};

class EndGameSummaryController : public BasePopupController<EndGameSummaryView> {
public:
    explicit EndGameSummaryController(LevelCompletePopupData data) : _data(std::move(data)) {
        DefaultAssetName = "EndGameSummaryPopup";
    }

protected:
    void OnViewLoaded() override;
    void OnPreClose() override;

private:
    void FlyRewards();

    const LevelCompletePopupData _data;
    bool _isLeaving = false;
};

}  // namespace vantrel
