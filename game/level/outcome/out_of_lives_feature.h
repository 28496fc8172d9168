#pragma once

#include <functional>
#include <vector>

#include "framework/core/feature_resolver.h"
#include "game/goods/occasions/progress_at_stake.h"

namespace vantrel {

/// Sells lives to whoever has none left: all of them, for coins or for an advertisement.
class OutOfLivesFeature : public BaseFeature {
public:
    /// Offers lives, and names what the player would lose by going on with one. `onClose` comes in any case,
    /// with new lives or without.
    void ShowOutOfLivesPopup(std::function<void()> onClose, const std::vector<LossWarning>& losses = {});

    int64_t GetRefillLivesPrice() const;
    bool TryRefillLives();
    /// Whether an advertisement brings lives too, which it does a few times a day.
    bool IsAdAvailable() const;
    void TryRefillLivesOnWatchAd();

protected:
    void Initialize() override;

private:
    /// Gives all lives, for coins or for an advertisement that was watched.
    void RefillLives(int64_t price, bool isAdWatched);
};

}  // namespace vantrel
