#pragma once

#include <functional>
#include <vector>

#include "framework/core/feature_resolver.h"
#include "game/level/outcome/are_you_sure_popup.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

/// Lets the player out of a level before it is won, to the lobby or back to its beginning, once they have
/// heard all that they would lose.
class GiveUpFeature : public BaseFeature {
public:
    // While it is played:
    void ShowLeavePopup();
    void ShowRestartPopup();
    /// Asks before something else ends the level, such as another sign-in, which costs what leaving costs.
    /// Players who are in no level are not asked.
    void AskToInterrupt(std::function<void()> interrupt);

    /// What beginning anew takes, as the player is told now. None only when the lost try has taken none,
    /// either. `shown` is what the player was told before: a free try stays free when endless lives run out
    /// meanwhile.
    LifeForTry LifeForRestart(LifeForTry shown = LifeForTry::AsUsual) const;

    // Once it is lost. `onStay` comes when the player would rather go on after all.
    void AskToGiveUp(LifeForTry shown, std::function<void()> onStay);
    void AskToLeave(std::function<void()> onStay);
    /// Shows the advertisement that saves the life which the level has cost. Then the level begins anew with
    /// it.
    void OnZenZoneRestartWatchAdClick(std::function<void()> onRestart);

protected:
    void Initialize() override;

private:
    /// Begins the level anew; without a life that it needs, the player hears how to get one first.
    void TryAgain(LifeForTry life, std::function<void()> onStay);
    void Restart(LifeForTry life);
    std::vector<LossWarning> WhatIsLost(bool isLifeLost) const;
    /// The same for whoever leaves a level that still runs. Lives that cost nothing have their place there.
    std::vector<LossWarning> WhatLeavingCosts() const;
    void Ask(const NamedView& popup, std::vector<LossWarning> losses, std::function<void()> onConfirm,
             std::function<void()> onStay, PopupDisplayMode mode = PopupDisplayMode::Regular);
    /// A callback that does nothing when the level has ended while the player still thought.
    std::function<void()> UnlessOver(std::function<void()> onConfirm) const;
};

}  // namespace vantrel
