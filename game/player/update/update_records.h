#pragma once

#include "game/player/content/feature_data.h"

namespace vantrel {

/// The part of the server's settings that asks for updates.
struct UpdateSettings {
    FeatureData<BaseGameContentFeature> forceUpdate, availableUpdate;
};
BOOST_DESCRIBE_STRUCT(UpdateSettings, (), (forceUpdate, availableUpdate))

}  // namespace vantrel
