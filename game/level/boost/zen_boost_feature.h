#pragma once

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/goods/occasions/progress_at_stake.h"
#include "game/ground/items/items.h"
#include "game/level/boost/zen_boost_records.h"
#include "game/level/play/level_intro.h"

namespace vantrel {

class PopupControllerCore;
class PowerUpButtonController;

/// The lucky petals, which the record calls `zenBoost`: whoever wins levels in a row begins the next one with
/// power-ups that cost nothing, one for each win, up to three.
class ZenBoostFeature : public BaseFeature,
                        public IProgressAtStake,
                        public ILobbyPopupSource,
                        public ILevelIntro {
public:
    static constexpr ItemType Gifts[] = {ItemType::UndoPowerUp, ItemType::ShufflePowerUp,
                                         ItemType::ThreeOutPowerUp};
    static constexpr int RequiredWinnings = 3;

    Event<> OnProgressUpdate;

    /// Loads the settings. A step of the sign-in.
    void FetchZenBoostConfig(Done onComplete);

    bool IsEnabled() const;
    int GetProgress() const;
    bool HasZenBoostProgress() const { return IsEnabled() && GetProgress() > 0; }
    std::optional<LossWarning> WarnOfLoss() const override;

    void IncreaseProgress();
    void ResetProgress();

    /// Tells players in the lobby who have just got so far.
    void CheckAndShowPopup() override;
    LobbyTurn Turn() const override { return LobbyTurn::LuckyPetals; }
    PopupControllerCore& ShowZenBoostInfoPopup();

    void ShowBeforePlay(std::function<void()> onShown) override;
    /// The button of a power-up in a level. None while there is no level.
    PowerUpButtonController* ButtonOf(int powerUp) const;
    /// Makes the next use of these power-ups free; `to` is the first that is not among them.
    void InstantGrantPowerups(int from, int to);

protected:
    void Initialize() override;

private:
    ZenBoostConfig _zenBoostConfig;
};

}  // namespace vantrel
