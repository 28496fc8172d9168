#pragma once

#include <vector>

#include "engine/base/random.h"
#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

/// Chooses one entry of a list: the heavier, the likelier. None when nothing in it has any weight.
template <class T>
const T* DrawByWeight(const std::vector<T>& list, float T::*weight, Random& random) {
    float total = 0;
    for (const T& entry : list) total += entry.*weight;
    const float drawn = random.Range(0.0f, total);
    float sum = 0;
    for (const T& entry : list) {
        sum += entry.*weight;
        if (entry.*weight > 0 && drawn <= sum) return &entry;
    }
    return nullptr;
}

struct SurpriseSurpriseData {
    int64_t lastDoubleRewardTime = 0;  ///< 100 ns since 1601
    int doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(SurpriseSurpriseData, (), (lastDoubleRewardTime, doubleRewardsUsed))

struct SurpriseSurpriseReward {
    float weight = 0;
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(SurpriseSurpriseReward, (), (weight, reward))

struct SurpriseSurpriseTierData {
    int minLevel = 0;
    std::vector<SurpriseSurpriseReward> rewardPool;
};
BOOST_DESCRIBE_STRUCT(SurpriseSurpriseTierData, (), (minLevel, rewardPool))

struct SurpriseAdSettings {
    int maxDoubleRewardsPerCycle = 0;
};
BOOST_DESCRIBE_STRUCT(SurpriseAdSettings, (), (maxDoubleRewardsPerCycle))

/// The server's settings of what gift tiles hold.
struct SurpriseSurprisGameContent {
    std::vector<SurpriseSurpriseTierData> tiers;
    SurpriseAdSettings adSettings;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(SurpriseSurprisGameContent, (), (tiers, adSettings))

/// The gift tiles' part of the player's record.
struct GiftRecord {
    int lastGiftClaimLevel = 0;
    SurpriseSurpriseData surpriseSurpriseData;
};
BOOST_DESCRIBE_STRUCT(GiftRecord, (), (lastGiftClaimLevel, surpriseSurpriseData))

/// The gift tiles' part of the server's settings.
struct GiftSettings {
    FeatureData<SurpriseSurprisGameContent> surpriseSurprise;
};
BOOST_DESCRIBE_STRUCT(GiftSettings, (), (surpriseSurprise))

}  // namespace vantrel
