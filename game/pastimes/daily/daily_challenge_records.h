#pragma once

#include <string>
#include <vector>

#include "engine/records/serializable_dictionary.h"
#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct DailyChallengeLevelData {
    int freeTriesUsed = 0, watchAdUsed = 0;
    bool completed = false;
    int achievedSubLevel = -1;

    static constexpr FieldNote fieldNotes[] = {{.field = "achievedSubLevel", .least = -1}};
};
BOOST_DESCRIBE_STRUCT(DailyChallengeLevelData, (), (freeTriesUsed, watchAdUsed, completed, achievedSubLevel))

/// A bool that can stand in a list of the record.
struct Flag {
    bool isSet = false;
};
template <>
struct CustomType<Flag> {
    static const TypeInfo& Get() { return TypeOf<bool>(); }
};

struct DailyChallengeMilestoneData {
    std::vector<Flag> completeMilestones = std::vector<Flag>(4);
};
BOOST_DESCRIBE_STRUCT(DailyChallengeMilestoneData, (), (completeMilestones))

struct DailyChallengeData {
    bool isNewbieCompleted = false;
    int newbieLevelIndex = 0;
    SerializableDictionary<std::string, DailyChallengeLevelData> dailyChallengeLevelDictionary;
    SerializableDictionary<std::string, DailyChallengeMilestoneData> dailyChallengeMilestoneDatas;
    int64_t lastDoubleRewardTime = 0;  ///< 100 ns since 1601, as the next one
    int doubleRewardsUsed = 0;
    int64_t lastPlayWatchAdTime = 0;
    int playWatchAdUsed = 0;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeData, (),
                      (isNewbieCompleted, newbieLevelIndex, dailyChallengeLevelDictionary,
                       dailyChallengeMilestoneDatas, lastDoubleRewardTime, doubleRewardsUsed,
                       lastPlayWatchAdTime, playWatchAdUsed))

struct DailyChallengeSubLevel {
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeSubLevel, (), (reward))

struct DailyChallengeMilestones {
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeMilestones, (), (reward))

struct DailyChallengeReattempt {
    bool free = false, ad = false;  ///< the first try of a day; one paid by an advertisement
    ItemGameContent item;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeReattempt, (), (free, ad, item))

struct DailyChallengeAdSettings {
    int maxPlaysPerDay = 0, maxPlayAgainPerRound = 0, maxDoubleRewardsPerDay = 0;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeAdSettings, (),
                      (maxPlaysPerDay, maxPlayAgainPerRound, maxDoubleRewardsPerDay))

struct DailyChallengeGameContent : BaseGameContentFeature {
    std::vector<ItemGameContent> reward;
    int levelTimeSeconds = 0;
    std::vector<DailyChallengeSubLevel> subLevels;
    std::vector<DailyChallengeMilestones> milestones;
    std::vector<DailyChallengeReattempt> reattempts;  ///< only the first one counts
    DailyChallengeAdSettings adSettings;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};

    std::string Fault() const {
        const bool isHopeless = levelTimeSeconds > 0 && levelTimeSeconds < 30;
        return isHopeless ? "nobody can win in " + std::to_string(levelTimeSeconds) + " seconds" : "";
    }
};
BOOST_DESCRIBE_STRUCT(DailyChallengeGameContent, (BaseGameContentFeature),
                      (reward, levelTimeSeconds, subLevels, milestones, reattempts, adSettings))

/// The daily challenge's part of the player's record.
struct DailyChallengeRecord {
    DailyChallengeData dailyChallengeData;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeRecord, (), (dailyChallengeData))

/// The daily challenge's part of the server's settings.
struct DailyChallengeSettings {
    FeatureData<DailyChallengeGameContent> dailyChallenge;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeSettings, (), (dailyChallenge))

}  // namespace vantrel
