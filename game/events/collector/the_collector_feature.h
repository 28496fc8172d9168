#pragma once

#include "game/events/base/live_event_feature.h"
#include "game/events/collector/the_collector_records.h"
#include "game/goods/occasions/feature_unlock.h"
#include "game/goods/occasions/milestone_progress.h"
#include "game/ground/debug/tester_commands.h"
#include "game/level/deal/tile_icons.h"
#include "game/level/play/match_effect.h"

namespace vantrel {

struct TheCollectorData;

/// The collector, who wants tiles with a certain icon: all that are matched in levels that are won.
///
/// There are tiers, each with a number of tiles, a time and a reward. After each comes the next one, with
/// another icon, for as long as the server's cycle lasts. What was not fetched until then is lost.
class TheCollectorFeature : public LiveEventOf<TheCollectorSettings, TheCollectorGameContent>,
                            public IMilestoneProgress,
                            public IFeatureUnlock,
                            public IMatchEffect,
                            public IKeepsTimes,
                            public ITesterCommands {
public:
    TheCollectorFeature();

    vantrel::TheCollectorData& TheCollectorData() const;
    /// The current tier. While there are none, it asks for a tile and gives nothing.
    const TheCollectorTierData& CurrentTier() const;
    /// Whether the reward of the tier waits.
    bool Complete() const;
    /// When the time for the tier is over. It does not outlast the cycle.
    int64_t GetExpiresAtTime() const;
    /// The icon that is collected, none while nothing is.
    std::optional<TileTypeImagePair> GetCurrentTile() const;

    void AddCollectedTiles(int amount);
    /// Hands over the reward of a complete tier, and begins the next one.
    void ClaimReward(const PackageViewV2* from, std::function<void()> onReceived);
    /// Begins the next tier, whatever became of this one.
    void ResetTile();
    void ResetLastCollectedAmount();
    void SetFirstTimeInfoShown();

    void ShowEventPopup(PopupDisplayMode mode = PopupDisplayMode::Regular) override;
    LobbyProgress GetLobbyProgress() const override;
    bool HasNews() const override { return Complete(); }
    bool IsAnnounced() const override;
    void SetAnnounced() override;

    /// Gives way to another tile when one was not collected in time.
    void CheckEventSchedule() override;
    std::vector<StoredTime> StoredTimes() override;
    std::vector<TesterCommand> Commands() override;
    LobbyTurn Turn() const override { return LobbyTurn::Collector; }
    FeatureType MilestoneFeature() const override { return FeatureType::TheCollectorFeature; }
    std::optional<MilestoneProgressData> TryGetMilestoneProgress() const override;
    bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const override {
        return GetFeature<GameContentFeature>()->WillBeUnlocked(Settings(), levelsLeft, unlockThreshold);
    }
    std::string UnlockIcon() const override { return "fruit_peach"; }

    void Dispose() override;

    std::string EffectOf(const GameplayTileData& matched) const override;

protected:
    void Initialize() override;
    Cycle Record() const override;
    void SetLobbyProgressSeen() override { _collectedTiles = 0; }
    bool HasMilestones() const override { return Settings() && !Settings()->tiers.empty(); }
    void CheckSettings() override;
    Value::Map DetailsOfReward() const override;
    void BeginCycle() override { NextTier(); }
    void OnCycleUpdated() override { CheckEventSchedule(); }

private:
    bool Collects(const GameplayTileData& tile) const;
    void NextTier();
    std::string ChooseTile() const;

    std::shared_ptr<Timer> _tierTimer;
    int _collectedTiles = 0;               ///< since the player has last seen the lobby's button
    int _addedByLastLevel = 0;             ///< for its summary; nothing if that one was lost
    int _theCollectorCollectedAmount = 0;  ///< in the level that is played
};

}  // namespace vantrel
