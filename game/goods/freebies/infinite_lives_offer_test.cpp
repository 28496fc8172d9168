#include "game/goods/freebies/infinite_lives_offer.h"

#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/freebies/freebies_records.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/inventory/player_fixture.h"

namespace vantrel {
namespace {

TEST_F(PlayerTest, InfiniteLivesAreOfferedOnceADayAndOnceARun) {
    Add<LifeItemFeature>();
    Add<AdsFeature>();
    auto* offer = &Add<InfiniteLivesOffer>();
    content->GameContent(&AdsSettings::adPlacementFlags).data.emplace().active = true;
    core.assets.data["config/FeatureConfigs/InfiniteLivesItemConfig"] = R"({"unlockAtLevel": 12})";
    LoadPlayer();
    core.Step(10 * 24 * 3600);
    const int64_t& nextTime = user->Part<FreebiesRecord>().infiniteLivesPopupRetentionLossTime;
    const auto comeHome = [&] {
        offer->CheckAndShowPopup();
        SeePopups();
    };
    user->UserStateData()->currentLevel = 11;
    user->UserStateData()->currencyData.lives = 5;
    comeHome();
    EXPECT_EQ(nextTime, 0) << "too early in the game";
    user->UserStateData()->currentLevel = 12;
    comeHome();
    EXPECT_EQ(nextTime, 0) << "there are lives enough";
    user->UserStateData()->currencyData.lives = 2;
    user->UserStateData()->infiniteLivesExpireTime = Now() + Day;
    comeHome();
    EXPECT_EQ(nextTime, 0) << "they are infinite already";
    user->UserStateData()->infiniteLivesExpireTime = 0;
    offer->CheckAndShowPopup();
    EXPECT_EQ(nextTime, 0) << "the player may leave before it comes";
    comeHome();
    EXPECT_EQ(nextTime, (Now() / Day + 1) * Day);
    const int64_t tomorrow = nextTime;
    core.Step(2 * 24 * 3600);
    comeHome();
    EXPECT_EQ(nextTime, tomorrow) << "once, however long the game runs";
}

}  // namespace
}  // namespace vantrel
