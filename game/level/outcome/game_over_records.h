#pragma once

#include "engine/records/type_of.h"

namespace vantrel {

/// In the player's record.
struct GameOverRecord {
    int64_t lastRefillLivesTime = 0;  ///< 100 ns since 1601
    int refillLivesUsed = 0;
};
BOOST_DESCRIBE_STRUCT(GameOverRecord, (), (lastRefillLivesTime, refillLivesUsed))

}  // namespace vantrel
