#pragma once

#include <string>
#include <vector>

#include "framework/core/config.h"
#include "game/ground/items/items.h"

namespace vantrel {

struct SceneItemConfiguration {
    int id = 0;
    std::string description;        ///< for whoever edits the list
    int price = 0;                  ///< in clovers; what costs nothing does not count for the garden
    bool revealed = false;          ///< there before it is bought
    std::vector<int> dependencies;  ///< all of these come first
    std::vector<int> removedItems;  ///< these make room for it
};
BOOST_DESCRIBE_STRUCT(SceneItemConfiguration, (),
                      (id, description, price, revealed, dependencies, removedItems))

/// A garden: its view is "scene_view_" and the id, or else "default_scene_view".
struct SceneConfig {
    std::string name;
    int sceneId = 0;
    Items reward;
    std::vector<SceneItemConfiguration> itemConfigs;
};
BOOST_DESCRIBE_STRUCT(SceneConfig, (), (name, sceneId, reward, itemConfigs))

/// All gardens, in the order of their ids: one follows the other.
struct SceneConfigurations : BaseFeatureConfig {
    std::vector<SceneConfig> _sceneConfigs;
};
BOOST_DESCRIBE_STRUCT(SceneConfigurations, (BaseFeatureConfig), (_sceneConfigs))

}  // namespace vantrel
