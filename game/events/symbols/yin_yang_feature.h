#pragma once

#include "engine/records/serializable_dictionary.h"
#include "game/events/base/live_event_feature.h"
#include "game/events/symbols/yin_yang_records.h"
#include "game/goods/occasions/milestone_progress.h"
#include "game/ground/debug/tester_commands.h"

namespace vantrel {

struct GameplayLevel;

/// The yin and yang event: levels have halves of symbols among the tiles, and who wins one keeps what was
/// matched.
///
/// Symbols wait in the player's record until the event's popup counts them into the milestones, one after the
/// other.
class YinYangFeature : public LiveEventOf<YinYangSettings, YinYangEventGameContent>,
                       public IMilestoneProgress,
                       public ITesterCommands {
public:
    YinYangFeature();

    YinYangEventState& State() const;
    const std::vector<MilestoneGc>& Milestones() const;
    std::vector<MilestoneReward> Track() const;
    /// The milestone of that number, none beyond the last one.
    const MilestoneGc* TryGetMilestone(int index) const;
    bool AreMilestonesCompleted() const { return !TryGetMilestone(State().milestoneIndex); }
    bool IsCurrentMilestoneCompleted() const;

    /// Adds symbols of a level that is won, or of a reward. Without a cycle they wait for the next one.
    void AddCollectedSymbols(int count);
    /// How many of those that wait go into the current milestone.
    int CountMissingSymbols() const;
    /// Counts the waiting symbols into the milestone. True when that fills it: then its reward is handed
    /// over, and `onReceived` comes once the player has seen it arrive.
    bool UpdateEventProgress(const PackageViewV2* from, std::function<void()> onReceived);
    /// Ends the cycle and begins the next one. For testers.
    void ForceCompleteEvent();

    /// Whether the event opens soon. Summaries of won levels don't lead up to it all the same: it is no
    /// `IFeatureUnlock`.
    bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const {
        return GetFeature<GameContentFeature>()->WillBeUnlocked(Settings(), levelsLeft, unlockThreshold);
    }
    void ShowEventPopup(PopupDisplayMode mode = PopupDisplayMode::Regular) override;
    LobbyProgress GetLobbyProgress() const override;
    bool HasNews() const override { return IsCurrentMilestoneCompleted(); }
    std::vector<TesterCommand> Commands() override;

    FeatureType MilestoneFeature() const override { return FeatureType::YinYangFeature; }
    std::optional<MilestoneProgressData> TryGetMilestoneProgress() const override;

protected:
    void Initialize() override;
    Cycle Record() const override;
    void SetLobbyProgressSeen() override;
    bool HasMilestones() const override { return !Milestones().empty(); }
    void CheckSettings() override;
    Value::Map DetailsOfReward() const override;
    CycleEnd HowItEnds() const override;
    void OnCycleEnded(const CycleEnd&) override { State() = {}; }
    void BeginCycle() override;

private:
    using LobbyAnimatedSymbols = SerializableDictionary<int, int>;  ///< of each milestone

    void PlaceSymbols(GameplayLevel& level);
    LobbyAnimatedSymbols SymbolsSeenInLobby() const;

    int _placed = 0;  ///< symbols in the level that is played
};

}  // namespace vantrel
