#include <gtest/gtest.h>

#include "game/player/update/game_update_feature.h"
#include "game/player/update/update_records.h"

namespace vantrel {
namespace {

TEST(GameUpdateFeatureTest, AForcedUpdateHidesAnOptionalOne) {
    using Setting = std::optional<BaseGameContentFeature>;
    const Setting none, off = {{false, 0}}, fromStart = {{true, 0}}, from10 = {{true, 10}};
    const struct {
        Setting forced, optional;
        int level;
        bool isAvailable;
        UpdateType type;
    } cases[] = {
        {none, none, 50, false, UpdateType::None},         {off, off, 50, false, UpdateType::None},
        {off, none, 50, false, UpdateType::None},          {from10, fromStart, 9, false, UpdateType::Forced},
        {from10, fromStart, 10, true, UpdateType::Forced}, {off, from10, 10, true, UpdateType::Optional},
        {off, from10, 9, false, UpdateType::Optional},     {none, fromStart, 50, false, UpdateType::None},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        UpdateSettings settings;
        settings.forceUpdate.data = c.forced;
        settings.availableUpdate.data = c.optional;
        UpdateType type = UpdateType::Optional;
        EXPECT_EQ(IsUpdateAvailable(settings, c.level, type), c.isAvailable);
        EXPECT_EQ(type, c.type);
    }
}

}  // namespace
}  // namespace vantrel
