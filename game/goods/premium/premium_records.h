#pragma once

#include "engine/records/type_of.h"

namespace vantrel {

/// The premium pass's part of the player's record.
struct PremiumRecord {
    bool premiumActivated = false;
};
BOOST_DESCRIBE_STRUCT(PremiumRecord, (), (premiumActivated))

}  // namespace vantrel
