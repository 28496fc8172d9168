#pragma once

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct TilesOfFortuneData {
    int64_t expiresAt = 0, cooldownAt = 0;
    bool invited = false, announced = false, infoShown = false, inviteAcceptedFreeGame = false;
};
BOOST_DESCRIBE_STRUCT(TilesOfFortuneData, (),
                      (expiresAt, cooldownAt, invited, announced, infoShown, inviteAcceptedFreeGame))

struct TilesOfFortuneGameContent : BaseGameContentFeature {
    int cooldownInMin = 0;
    ItemGameContent smallPrize, mediumPrize, bigPrize;
};
BOOST_DESCRIBE_STRUCT(TilesOfFortuneGameContent, (BaseGameContentFeature),
                      (cooldownInMin, smallPrize, mediumPrize, bigPrize))

/// The tiles of fortune's part of the player's record.
struct TilesOfFortuneRecord {
    TilesOfFortuneData tilesOfFortuneData;
};
BOOST_DESCRIBE_STRUCT(TilesOfFortuneRecord, (), (tilesOfFortuneData))

/// The tiles of fortune's part of the server's settings.
struct TilesOfFortuneSettings {
    FeatureData<TilesOfFortuneGameContent> tilesOfFortune;
};
BOOST_DESCRIBE_STRUCT(TilesOfFortuneSettings, (), (tilesOfFortune))

}  // namespace vantrel
