/*
 * Registers the inventory service and the item features with the game's parts, most of them under
 * a number of their own.
 */
#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/inventory/base_item_feature.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/inventory/power_up_features.h"

namespace vantrel {

void OpenInventory(Parts& parts) {
    parts.AddService<InventoryService>(1);
    parts.AddFeature<CoinItemFeature>(54);
    parts.AddFeature<CloverItemFeature>(55);
    parts.AddFeature<LifeItemFeature>(56);
    parts.AddFeature<UndoItemFeature>(58);
    // On a deposit this looks up UndoItemFeature and adds the time there, so both must be
    // registered. The shuffle and three-out pairs work alike; the joker has no timed partner.
    parts.AddFeature<InfiniteUndoItemFeature>(59);
    parts.AddFeature<ShuffleItemFeature>(60);
    parts.AddFeature<InfiniteShuffleItemFeature>(61);
    parts.AddFeature<ThreeOutItemFeature>(62);
    parts.AddFeature<InfiniteThreeOutItemFeature>(63);
    parts.AddFeature<JokerItemFeature>(64);
    // Its deposits go to LifeItemFeature, which keeps the expiry.
    parts.AddFeature<InfiniteLivesItemFeature>(65);
    parts.AddFeature<CrownItemFeature>(67);
    parts.AddFeature<PuzzlePieceItemFeature>(68);
    parts.AddFeature<YinYangItemFeature>(69);
    parts.AddFeature<HeldPriceFeature>();
}

}  // namespace vantrel
