#pragma once

#include "engine/records/type_of.h"

namespace vantrel {

struct LikeUsData {
    bool liked = false;
    int lastShowLevel = 0;
};
BOOST_DESCRIBE_STRUCT(LikeUsData, (), (liked, lastShowLevel))

/// The support's part of the player's record.
struct SupportRecord {
    LikeUsData likeUsData;
    int nextRateUsShowAtLevel = 0;

    static constexpr FieldNote fieldNotes[] = {{.field = "nextRateUsShowAtLevel", .least = -1}};
};
BOOST_DESCRIBE_STRUCT(SupportRecord, (), (likeUsData, nextRateUsShowAtLevel))

}  // namespace vantrel
