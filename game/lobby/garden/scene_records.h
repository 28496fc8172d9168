#pragma once

#include <optional>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct SceneOverride {
    int sceneId = 0;
    double order = 0;  ///< nobody here reads it
    std::optional<std::vector<ItemGameContent>> reward;

    static constexpr FieldNote fieldNotes[] = {{"order", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(SceneOverride, (), (sceneId, order, reward))

struct SceneOverridesGameContent {
    std::vector<SceneOverride> scenes;
};
BOOST_DESCRIBE_STRUCT(SceneOverridesGameContent, (), (scenes))

/// The gardens' part of the server's settings.
struct SceneSettings {
    FeatureData<SceneOverridesGameContent> sceneOverrides;
};
BOOST_DESCRIBE_STRUCT(SceneSettings, (), (sceneOverrides))

}  // namespace vantrel
