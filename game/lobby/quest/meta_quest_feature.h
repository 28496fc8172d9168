#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/goods/chest/chest_giver.h"
#include "game/goods/occasions/milestone_progress.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/debug/tester_commands.h"
#include "game/lobby/quest/meta_quest_records.h"
#include "game/player/content/content_cycle.h"

namespace vantrel {

class Timer;
struct LevelData;

struct DurationStruct {
    int days = 0, hours = 0, minutes = 0;

    int64_t TotalSeconds() const { return ((days * int64_t{24} + hours) * 60 + minutes) * 60; }
};
BOOST_DESCRIBE_STRUCT(DurationStruct, (), (days, hours, minutes))

struct MetaQuestData {
    int _id = 0;  ///< from 1
    int _tilesNeeded = 0;
    Items _reward;
    DurationStruct _timer;
};
BOOST_DESCRIBE_STRUCT(MetaQuestData, (), (_id, _tilesNeeded, _reward, _timer))

struct MetaQuestConfig {
    std::vector<MetaQuestData> _quests;
};
BOOST_DESCRIBE_STRUCT(MetaQuestConfig, (), (_quests))

/// Whether some tile of the level may carry water.
bool HasGoldenTiles(const LevelData& level);

/// The quest for water tiles: asks for so many of them within a time, and gives a reward. One quest follows
/// the other, as soon as a level with water is current.
///
/// Tiles of a won level are saved with it. In the lobby they fly to the quest's panel, and only then they
/// count, or at the next start; a quest is paid in the save that begins the next one.
class MetaQuestFeature : public BaseFeature,
                         public IMilestoneProgress,
                         public IChestGiver,
                         public IKeepsTimes,
                         public ITesterCommands {
public:
    /// Raised when a quest has begun or run out.
    Event<> OnStartNewQuest;

    /// Loads the settings. A step of the sign-in.
    void FetchQuestData(Done onComplete);

    /// Whether levels have water for this player.
    bool IsAvailable() const;
    bool IsActiveQuest() const;
    /// The quest that the record belongs to, also after its time. None before the first one.
    const MetaQuestData* TryGetCurrentQuest() const;
    const MetaQuestState& State() const;
    /// How long the quest still lasts; 0 or less when its time is over.
    int64_t SecondsLeft() const;

    /// How many tiles are won, and not yet brought to the quest.
    int CollectedTiles() const { return State().availableWaterTiles; }
    void AddCollectedTiles(int count);
    /// Lets those tiles count from now on. Gives what the player has got for them; a chest tells of itself.
    Items UpdateQuestProgress();

    /// Show tiles in the lobby on their way to the quest, and its reward on its way to the player. Both call
    /// back when all is there.
    std::function<void(std::function<void()> onLanded)> FlyCollectedTiles;
    std::function<void(const Items& reward, std::function<void()> onLanded)> FlyReward;
    /// Does the same as `UpdateQuestProgress`, for everybody to see.
    void BringCollectedTiles(std::function<void()> onComplete);

    FeatureType MilestoneFeature() const override { return FeatureType::MetaQuestFeature; }
    std::optional<MilestoneProgressData> TryGetMilestoneProgress() const override;

    std::string GiverName() const override { return "waterTileQuest"; }
    void OnChestDoubled(const Value& questId) override;
    void OnChestReceived(const ChestItem& chest, const Value& questId, bool isDoubled) override;

    std::vector<StoredTime> StoredTimes() override;
    std::vector<TesterCommand> Commands() override;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    void Bind(MetaQuestData quest);
    void OnNextUpdateFetched();
    void StartNextMetaQuest(int initialTiles);
    void TryStartNextMetaQuestForCurrentLevel();
    void StartQuestTimer();
    Items DepositReward(const MetaQuestData& quest);
    void SendAnalytics(const Value& questId, bool isAdWatched, const Items& reward) const;
    bool CanDoubleReward();

    std::map<int, MetaQuestData> _quests;
    bool _isQuestCompleted = false;  ///< the lobby still shows the old quest
    ContentCycle _contentCycle;
    std::shared_ptr<Timer> _questTimer, _successorTimer;
};

}  // namespace vantrel
