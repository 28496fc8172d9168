#pragma once

#include <string>
#include <vector>

#include "game/player/content/feature_data.h"

namespace vantrel {

enum class ShopPackRibbon { None = 0, Popular = 1, BestValue = 2 };
BOOST_DESCRIBE_ENUM(ShopPackRibbon, None, Popular, BestValue)

struct ShopPackData {
    std::string shopProduct;               ///< which product it sells
    std::string packPrefab, bulletPrefab;  ///< the views of the pack and of its page's dot
    std::string popupPrefab;               ///< tells more of it before it is bought; empty for none
    ShopPackRibbon ribbon = ShopPackRibbon::None;
    int unlockLevel = 0;

    static constexpr FieldNote fieldNotes[] = {{"unlockLevel", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(ShopPackData, (),
                      (shopProduct, packPrefab, bulletPrefab, popupPrefab, ribbon, unlockLevel))

struct ShopCategoryData {
    std::string name;
    std::vector<ShopPackData> packs;

    static constexpr FieldNote fieldNotes[] = {{.field = "packs", .most = 100}};
};
BOOST_DESCRIBE_STRUCT(ShopCategoryData, (), (name, packs))

/// How the shop is laid out.
struct ShopGameContent {
    std::vector<ShopPackData> bundles;
    std::vector<ShopCategoryData> categories;

    static constexpr FieldNote fieldNotes[] = {{.field = "bundles", .most = 50},
                                               {.field = "categories", .most = 10}};
};
BOOST_DESCRIBE_STRUCT(ShopGameContent, (), (bundles, categories))

/// The shop's part of the player's record.
struct ShopRecord {
    int64_t dailyPackClaimTime = 0;
    std::vector<std::string> notFirstTimePurchasePackIds;
    std::vector<std::string> deliveredOrders;  ///< the last ones: the store may name them again
};
BOOST_DESCRIBE_STRUCT(ShopRecord, (), (dailyPackClaimTime, notFirstTimePurchasePackIds, deliveredOrders))

/// The shop's part of the server's settings.
struct ShopSettings {
    FeatureData<ShopGameContent> shop;
};
BOOST_DESCRIBE_STRUCT(ShopSettings, (), (shop))

}  // namespace vantrel
