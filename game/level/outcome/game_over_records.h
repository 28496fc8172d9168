#pragma once

#include "engine/records/type_of.h"

namespace vantrel {

/// The part of the player's record that counts advertisements for lives.
struct GameOverRecord {
    int64_t lastRefillLivesTime = 0;  ///< 100 ns since 1601
    int refillLivesUsed = 0;
};
BOOST_DESCRIBE_STRUCT(GameOverRecord, (), (lastRefillLivesTime, refillLivesUsed))

}  // namespace vantrel
