#pragma once

#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct FortuneCookieData {
    int64_t nextFreeTime = 0, featureExpiresAt = 0;
    bool firstTimeInfoSeen = false;
    int roundAdsUsed = 0, cycleAdsUsed = 0;
    int64_t gameId = 0;     ///< of the last game
    int cookiesOpened = 0;  ///< in it, without the cat's
};
BOOST_DESCRIBE_STRUCT(FortuneCookieData, (),
                      (nextFreeTime, featureExpiresAt, firstTimeInfoSeen, roundAdsUsed, cycleAdsUsed, gameId,
                       cookiesOpened))

struct FortuneCookieReward {
    std::string name;
    float chance = 0;
    std::string rarity;  ///< "special" for the best
    ItemGameContent item;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieReward, (), (name, chance, rarity, item))

struct FortuneCookieAdPlacements {
    int maxPlaysPerCycle = 0, maxContinuesPerRound = 0;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieAdPlacements, (), (maxPlaysPerCycle, maxContinuesPerRound))

struct FortuneCookieRound {
    bool isGoldenRound = false, forceBlackCat = false;
    float blackCatChance = 0;
    int continuePrice = 0;

    static constexpr FieldNote fieldNotes[] = {{.field = "blackCatChance", .most = 1}};
};
BOOST_DESCRIBE_STRUCT(FortuneCookieRound, (), (isGoldenRound, forceBlackCat, blackCatChance, continuePrice))

struct FortuneCookieRewardsPool {
    int from = 0, to = 0;  ///< rounds, both included
    std::vector<FortuneCookieReward> items;

    static constexpr FieldNote fieldNotes[] = {{"to", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(FortuneCookieRewardsPool, (), (from, to, items))

struct FortuneCookieGameContentV2 : BaseGameContentFeature {
    int playPrice = 0, freeCookieCooldownHours = 24;
    FortuneCookieAdPlacements adSettings;
    std::vector<FortuneCookieRound> levels;
    std::vector<FortuneCookieRewardsPool> listOfRewards;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(FortuneCookieGameContentV2, (BaseGameContentFeature),
                      (playPrice, freeCookieCooldownHours, adSettings, levels, listOfRewards))

/// The fortune cookies' part of the player's record.
struct FortuneCookieRecord {
    FortuneCookieData fortuneCookieData;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieRecord, (), (fortuneCookieData))

/// The fortune cookies' part of the server's settings. The first game's rules are gone, but its cycle still
/// counts: with each of its ends the numbers of the day begin anew.
struct FortuneCookieSettings {
    FeatureData<BaseGameContentFeature> fortuneCookies;
    FeatureData<FortuneCookieGameContentV2> fortuneCookiesV2;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieSettings, (), (fortuneCookies, fortuneCookiesV2))

}  // namespace vantrel
