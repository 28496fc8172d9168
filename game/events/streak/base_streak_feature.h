#pragma once

#include <optional>
#include <string>

#include "framework/core/result.h"
#include "game/events/base/live_event_feature.h"
#include "game/events/streak/streak_records.h"
#include "game/events/streak/streak_rules.h"
#include "game/goods/occasions/feature_unlock.h"
#include "game/goods/occasions/milestone_progress.h"
#include "game/goods/occasions/progress_at_stake.h"
#include "game/ground/debug/tester_commands.h"
#include "game/people/profile/unlock_rules.h"

namespace vantrel {

/// What sets one of the two streak events apart from the other.
struct StreakIdentity {
    LiveEventIdentity event;
    FeatureData<WinStreakContent> StreakSettings::*GameContentField;
    WinStreakEventState StreakRecord::*state;
    std::string MainPopup, KeepYourStreakAsset;  ///< the view files
    BIAnalyticsEvent LoseProgressEventName, KeepProgressPopupEventName, KeepProgressPurchaseEventName;
    std::string StreakParameter;  ///< in reports: whether it is on
    AvatarRuleKind avatar;
    LossWarning loss;               ///< with a key of the texts
    std::string lossOfOneWin = {};  ///< the key for a streak that has just begun
    FeatureType type;
};

/// A streak event: counts the levels that are won in a row, for as long as the server's cycle lasts.
///
/// Wins lead from milestone to milestone, each with a reward that waits in the event's popup. Giving up a
/// level loses the wins and all rewards that were not fetched. The player can buy them back once.
class BaseStreakFeature : public LiveEventOf<StreakSettings, WinStreakContent>,
                          public IProgressAtStake,
                          public IFeatureUnlock,
                          public IMilestoneProgress {
public:
    explicit BaseStreakFeature(const StreakIdentity& identity)
        : LiveEventOf(identity.event, identity.GameContentField), _identity(identity) {}

    /// Whether all rewards of the cycle have been handed over.
    bool IsComplete() const;
    bool IsOffered() const override { return IsActive() && !IsComplete(); }
    /// Whether there is something to lose.
    bool HasStreakProgress() const { return IsActive() && !IsComplete() && EventState().wins > 0; }
    const StreakIdentity& Identity() const { return _identity; }
    const StreakMilestones& Milestones() const;
    WinStreakEventState& EventState() const;
    std::optional<LossWarning> WarnOfLoss() const override;
    bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const override {
        return GetFeature<GameContentFeature>()->WillBeUnlocked(Settings(), levelsLeft, unlockThreshold);
    }
    std::string UnlockIcon() const override { return _identity.loss.sprite; }
    FeatureType MilestoneFeature() const override { return _identity.type; }
    std::optional<MilestoneProgressData> TryGetMilestoneProgress() const override;

    void IncreaseProgress();
    /// Whether the last win came when the streak was already as long as it gets.
    bool WasAtTop() const { return _wasAtTop; }
    void ResetProgress();

    /// Hands over the reward of the next milestone. False when there is none to get.
    bool CollectMilestone(const PackageViewV2* from, std::function<void()> onReceived);
    /// Reaches the top without paying anything. For testers.
    void SkipWs();

    // A streak that was lost, until the player has decided.
    std::optional<WinStreakEventState> TryGetLostProgress() const;
    int GetKeepStreakPrice() const;
    bool CanRestoreProgressWithWatchingAd() const;
    /// Buys the lost streak back. False when the coins do not suffice.
    bool TryRestoreProgress();
    void RestoreProgressForAd(Done onComplete);
    void ForgetLostProgress();

    void ShowEventPopup(PopupDisplayMode mode = PopupDisplayMode::Regular) override;
    void ShowKeepYourStreakPopup(std::function<void()> onClose);
    LobbyProgress GetLobbyProgress() const override;
    bool HasNews() const override;

    // The names of what the popups remember until the next cycle, and the lobby's button beyond it.
    static constexpr char LAST_WINS[] = "ws_last_wins", WS_INFO_SHOWN[] = "ws_info_shown",
                          FIRST_TIME_OPEN[] = "ws_first_open", LAST_LOBBY_WINS[] = "last_lobby_ws_wins";

protected:
    void Initialize() override;
    Cycle Record() const override { return {EventState().endTime, EventState().doubleRewardsUsed}; }
    void SetLobbyProgressSeen() override { Remember(LAST_LOBBY_WINS, EventState().wins); }
    /// Whether the player's level is high enough, which alone decides.
    bool IsUnlocked() const override;
    bool HasMilestones() const override { return !Milestones().empty(); }
    void CheckSettings() override;
    Value::Map DetailsOfReward() const override;
    CycleEnd HowItEnds() const override;
    void OnEndPaid(const CycleEnd& end) override;
    void BeginCycle() override;

private:
    void CompleteMilestone(int id);
    void GrantAvatar() const;
    void RestoreProgress(bool watchAd);
    void AddGenericWsBiAnalyticsParameters(Value::Map& properties) const;

    const StreakIdentity _identity;
    bool _wasAtTop = false;
};

class WinStreakFeature : public BaseStreakFeature, public ITesterCommands {
public:
    WinStreakFeature();
    /// The commands that testers have for both streaks.
    std::vector<TesterCommand> Commands() override;
};

class DragonStreakFeature : public BaseStreakFeature {
public:
    DragonStreakFeature();
};

}  // namespace vantrel
