#pragma once

#include <functional>

#include "framework/core/feature_resolver.h"

namespace vantrel {

/// Sells lives to whoever has none left: all of them, for coins or for an advertisement.
class OutOfLivesFeature : public BaseFeature {
public:
    /// Offers lives. `onClose` comes in any case, with new lives or without.
    void ShowOutOfLivesPopup(std::function<void()> onClose);

    int64_t GetRefillLivesPrice() const;
    bool TryRefillLives();
    /// Whether an advertisement brings lives too, which it does a few times a day.
    bool IsAdAvailable() const;
    void TryRefillLivesOnWatchAd();

protected:
    void Initialize() override;

private:
    /// Gives all lives. They cost nothing when they were paid with an advertisement.
    void RefillLives(int64_t price);
};

}  // namespace vantrel
