#pragma once

#include <functional>

#include "framework/core/feature_resolver.h"
#include "game/ground/items/items.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

/// Leads on from a lost level. The play goes on with what helps in this very case: three tiles leave a full
/// rack, and after a bomb the last move is taken back.
class GameOverFeature : public BaseFeature {
public:
    /// The price for going on: coins, or after a bomb one of the player's own undos. Nothing when undos are
    /// free.
    Items ContinuePrice() const;
    /// Pays that price. False when the player can't.
    bool TryPlayOnPrice();
    /// Whether an advertisement pays it too: a few times in each level, and after a bomb always.
    bool IsWatchAdAvailable() const;
    void TryPlayOnWatchAd(std::function<void()> onPlayOn);

    /// Leads home from whatever tells how a play has ended.
    void GoHomeScreen(bool isSummarySkipped = false);

protected:
    void Initialize() override;

private:
    /// `shown` is what the next try took when the player last saw this.
    void ShowGameOver(LifeForTry shown = LifeForTry::AsUsual);
};

}  // namespace vantrel
