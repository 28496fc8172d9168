#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/runtime/runtime.h"
#include "framework/attribution/apps_flyer_service.h"
#include "framework/client/parts.h"
#include "framework/core/class_name.h"
#include "framework/core/config_resolver.h"
#include "framework/core/enum_names.h"
#include "game/events/base/live_event_feature.h"
#include "game/goods/inventory/base_item_feature.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/debug/tester_commands.h"
#include "game/player/content/game_content.h"
#include "game/player/login/server_service.h"
#include "game/player/user/user_state_data.h"
#include "game/shell/start/vantrel_client.h"
#include "game/shell/testers/debug_view.h"

namespace vantrel {
namespace {

/// The game with all its features, of which none has started.
class PartsTest : public testing::Test {
protected:
    PartsTest() {
        features = &services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        services.Inject<ServerService>(std::make_shared<ServerService>("", 0));
        services.Inject<AppsFlyerService>(std::make_shared<AppsFlyerService>(nullptr));
        AllParts().Inject(runtime, services);
    }

    /// The names that are in `expected`, in their real order. Whatever else there is may come anywhere.
    template <class T>
    static std::string OrderOf(const std::vector<T*>& objects, const std::string& expected) {
        std::string names;
        for (const T* object : objects) {
            if ((expected + ' ').find(ClassName(*object) + ' ') != std::string::npos)
                names += (names.empty() ? "" : " ") + ClassName(*object);
        }
        return names;
    }

    Runtime runtime{{.data = testing::TempDir() + "parts_test",
                     .content = "packed",
                     .arguments = {},
                     .isVisible = false,
                     .isStepped = true}};
    ConfigResolver configs{runtime.assets, runtime.preferences, {}};
    ServiceResolver services{configs};
    FeatureResolver* features = nullptr;
};

// Each says its place by itself, so that nothing else shows the whole order.
TEST_F(PartsTest, PopupsComeInTheLobbyInThisOrder) {
    const std::string expected =
        "ChestItemFeature InviteFriendsFeature PuzzleEventFeature YinYangFeature WinStreakFeature "
        "DragonStreakFeature DailyFreebiesFeature InfiniteLivesOffer WeeklyCalendarFeature "
        "DailyChallengeFeature "
        "ZenBoostFeature RateUsFeature TilesOfFortuneFeature ZenZoneFeature LunarSaleFeature "
        "StarterSaleFeature BlossomSaleFeature FortuneCookieFeature SamuraiBlitzFeature "
        "TheCollectorFeature LikeUsFeature";
    EXPECT_EQ(OrderOf(PopupSourcesInTurn(*features), expected), expected);
}

TEST_F(PartsTest, StoredTimesAreRightBeforeAnybodyReadsThem) {
    // The first two read the player's record as soon as it is loaded, the others compare it with new
    // settings.
    for (const std::string reader :
         {"LifeItemFeature", "DailyFreebiesFeature", "LeaderboardFeature", "SamuraiBlitzFeature"}) {
        const std::string expected = "StoredTimesFeature " + reader;
        EXPECT_EQ(OrderOf(features->All<IFeatureService>(), expected), expected);
    }
}

/// A reward without a feature would fly to its counter and then be lost.
TEST_F(PartsTest, EachKindOfItemHasAFeature) {
    std::set<ItemType> kept;
    for (const BaseItemFeature* feature : features->All<BaseItemFeature>()) kept.insert(feature->Kind().type);
    for (const ItemKind& kind : ItemKinds()) EXPECT_TRUE(kept.contains(kind.type)) << EnumName(kind.type);
}

/// A button whose command does not exist would only be noticed by a tester.
TEST_F(PartsTest, EachLineOnTheTestersPanelIsACommand) {
    std::set<std::string> known;
    for (ITesterCommands* feature : features->All<ITesterCommands>()) {
        for (const TesterCommand& command : feature->Commands()) known.insert(command.name);
    }
    VantrelClient::AddComponents(runtime);
    const SceneObject& panel = *runtime.views.Create(runtime.scene, "DebugView", nullptr);
    const auto buttons = panel.GetAllBelow<TesterButton>();
    EXPECT_GT(buttons.size(), 20u);
    for (const TesterButton* button : buttons)
        EXPECT_TRUE(known.contains(button->Line().substr(0, button->Line().find(' ')))) << button->Line();
}

/// Without one, the button that asks for the popup does nothing.
TEST_F(PartsTest, EachPopupOfAnEventHasAView) {
    VantrelClient::AddComponents(runtime);
    const auto events = features->All<LiveEventFeature>();
    EXPECT_GE(events.size(), 5u);
    for (const LiveEventFeature* event : events) {
        const LiveEventIdentity& popups = event->Identity();
        std::vector<NamedView> wanted{popups.AnnouncePopupAsset, popups.InfoPopup};
        if (!popups.EventEndedPopup.view.empty()) wanted.push_back(popups.EventEndedPopup);
        for (const NamedView& popup : wanted) {
            EXPECT_TRUE(runtime.views.Create(runtime.scene, popup.view, nullptr))
                << ClassName(*event) << " names “" << popup.view << "”";
        }
    }
}

template <class TRecord>
std::vector<std::string> KeysOf() {
    Value record;
    EXPECT_TRUE(FromJson(ToJson(TRecord()), record));
    std::vector<std::string> keys;
    for (const auto& [key, part] : *record.As<Value::Map>()) keys.push_back(key);
    std::ranges::sort(keys);
    return keys;
}

TEST(RecordPartsTest, NoTwoFeaturesUseOneKey) {
    for (const auto& keys : {KeysOf<UserStateData>(), KeysOf<GameContentData>()}) {
        EXPECT_GT(keys.size(), 25u) << "each feature brings some";
        const auto twice = std::ranges::adjacent_find(keys);
        EXPECT_EQ(twice, keys.end()) << *twice;
    }
}

}  // namespace
}  // namespace vantrel
