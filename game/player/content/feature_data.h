#pragma once

#include <optional>

#include "engine/records/type_of.h"

namespace vantrel {

/// One feature's settings, and when the server will have new ones.
template <class T>
struct FeatureData {
    std::optional<T> data;
    std::optional<int64_t> nextUpdateAt;

    BOOST_DESCRIBE_CLASS(FeatureData, (), (data, nextUpdateAt), (), ())
};

struct BaseGameContentFeature {
    bool active = false;
    int unlockLevel = 0;  ///< 0 or less for "from the start"

    static constexpr FieldNote fieldNotes[] = {{"unlockLevel", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(BaseGameContentFeature, (), (active, unlockLevel))

/// What advertisements may give in one cycle of an event.
struct CommonAdSettings {
    int maxContinueMilestone = 0;  ///< 0 for no limit
    int maxDoubleRewardsPerCycle = 0;
};
BOOST_DESCRIBE_STRUCT(CommonAdSettings, (), (maxContinueMilestone, maxDoubleRewardsPerCycle))

}  // namespace vantrel
