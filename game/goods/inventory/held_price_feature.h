#pragma once

#include <functional>

#include "framework/core/feature_resolver.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// Holds what the player has paid for something that has yet to matter: a play until the first tile is taken
/// or opened, or a power-up used, and a game of cookies until the first one breaks. If that never happens,
/// since the program ends before, it comes back at the next start.
class HeldPriceFeature : public BaseFeature {
public:
    /// Takes a price and holds it. `onUsedUp` notes what was free or paid by an advertisement, which is used
    /// up in the same way. None of it is when `counts` says by then that the play can't count any more.
    void Pay(const Items& price, std::function<void()> onUsedUp = {}, std::function<bool()> counts = {});
    /// Holds a price that somebody else takes, in the same save.
    void Hold(const Items& price, std::function<void()> onUsedUp = {}, std::function<bool()> counts = {});
    /// Called when it begins to matter, or has ended without that. It may be called at any time.
    void UseUp();
    /// Called when it will never matter.
    void GiveBack();

protected:
    void Initialize() override;

private:
    void ReturnPrice();

    bool _isHeld = false;
    std::function<void()> _onUsedUp;
    std::function<bool()> _counts;
};

}  // namespace vantrel
