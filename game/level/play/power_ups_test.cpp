#include "game/level/play/power_ups_feature.h"

#include "game/goods/inventory/power_up_features.h"
#include "game/level/play/level_fixture.h"

namespace vantrel {
namespace {

class PowerUpsTest : public LevelTest {};

TEST_F(PowerUpsTest, SellsAPackageToWhoeverCanPay) {
    core.assets.data["config/FeatureConfigs/PowerUpsConfig"] = R"({"_powerUpUnlockDatas": [{
        "PowerUpType": "UndoPowerUp",
        "BuyPowerupPackage": {"_undoPowerUps": [{"_amount": 3}]}, "BuyPrice": {"_coins": [{"_amount": 600}]}
    }]})";
    Add<UndoItemFeature>();
    auto& powerUps = Add<PowerUpsFeature>();
    LoadPlayer();
    EXPECT_EQ(powerUps.GetDataForPowerUp(ItemType::ShufflePowerUp), nullptr);
    const PowerUpUnlockData* offer = powerUps.GetDataForPowerUp(ItemType::UndoPowerUp);
    ASSERT_NE(offer, nullptr);
    for (const bool canPay : {true, false}) {
        EXPECT_EQ(powerUps.BuyPackage(*offer), canPay);
        EXPECT_EQ(Stored().currencyData.coins, 400);
        EXPECT_EQ(Stored().currencyData.undoPowerUps, 3);
    }
}

}  // namespace
}  // namespace vantrel
