#pragma once

#include "framework/core/feature_resolver.h"

namespace vantrel {

/// Pays what gift tiles have brought. It waits in the player's record from the moment in which a gift is
/// uncovered, so that none is lost with a game that is quit.
class GiftTilesFeature : public BaseFeature {
public:
    /// Pays all gifts that wait, once.
    void DepositGifts();

protected:
    void Initialize() override;
};

}  // namespace vantrel
