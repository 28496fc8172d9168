#pragma once

#include <string>
#include <vector>

#include "engine/records/open_record.h"
#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct InitialInventoryGameContent {
    std::vector<ItemGameContent> items;
};
BOOST_DESCRIBE_STRUCT(InitialInventoryGameContent, (), (items))

struct FeatureFlagData {
    std::string name;
    bool isActive = false;
};
BOOST_DESCRIBE_STRUCT(FeatureFlagData, (), (name, isActive))

struct FeatureFlagsGameContent {
    std::vector<FeatureFlagData> flags;
};
BOOST_DESCRIBE_STRUCT(FeatureFlagsGameContent, (), (flags))

struct UiTriggerData {
    std::string trigger;
    int level = 0;
    std::string type;
    int levelInterval = 0;  ///< not every trigger has one

    static constexpr FieldNote fieldNotes[] = {{.field = "levelInterval", .least = -1}};
};
BOOST_DESCRIBE_STRUCT(UiTriggerData, (), (trigger, level, type, levelInterval))

struct UiTriggersContent {
    std::vector<UiTriggerData> triggers;
};
BOOST_DESCRIBE_STRUCT(UiTriggersContent, (), (triggers))

/// The server's settings: what concerns all of the game, and beside it the settings of each feature. Names
/// are those that it sends.
struct GameContentData : OpenRecord<GameContentData> {
    FeatureData<InitialInventoryGameContent> initialInventory;
    FeatureData<FeatureFlagsGameContent> featureFlags;
    FeatureData<UiTriggersContent> uiTriggers;

    template <class Owner, class T>
    const FeatureData<T>& At(FeatureData<T> Owner::*place) const {
        if constexpr (std::is_same_v<Owner, GameContentData>) {
            return this->*place;
        } else {
            return Part<Owner>().*place;
        }
    }
};
BOOST_DESCRIBE_STRUCT(GameContentData, (), (initialInventory, featureFlags, uiTriggers))
extern template const RecordInfo& RecordOf<GameContentData>();

}  // namespace vantrel
