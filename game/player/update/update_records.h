#pragma once

#include "game/player/content/feature_data.h"

namespace vantrel {

/// From the server.
struct UpdateSettings {
    FeatureData<BaseGameContentFeature> forceUpdate, availableUpdate;
};
BOOST_DESCRIBE_STRUCT(UpdateSettings, (), (forceUpdate, availableUpdate))

}  // namespace vantrel
