#pragma once

#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

struct FreebiesData {
    int64_t claimTime = 0;
    std::vector<int> claimedPackIds;
};
BOOST_DESCRIBE_STRUCT(FreebiesData, (), (claimTime, claimedPackIds))

/// The freebies' part of the player's record.
struct FreebiesRecord {
    FreebiesData freebiesData;
    int64_t infiniteLivesPopupRetentionLossTime = 0;  ///< before it, infinite lives are not offered again
};
BOOST_DESCRIBE_STRUCT(FreebiesRecord, (), (freebiesData, infiniteLivesPopupRetentionLossTime))

}  // namespace vantrel
