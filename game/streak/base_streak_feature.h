#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "framework/popups/popup_state.h"
#include "game/ads/ads_feature.h"
#include "game/analytics/bi_analytics_events.h"
#include "game/content/game_content.h"
#include "game/milestones/progress_at_stake.h"
#include "game/profile/unlock_rules.h"
#include "game/streak/streak_rules.h"

namespace vantrel {

class Preferences;
class PopupControllerCore;
class Timer;

/// What one streak event has for its own.
struct StreakIdentity {
    std::string suffix;       ///< of everything that it stores
    std::string contentName;  ///< in the server's settings
    FeatureData<WinStreakContent> GameContentData::*content;
    WinStreakEventState UserStateData::*state;
    AdFlagsCommon AdPlacementsData::*offers;
    std::string eventPopup, infoPopup, announcePopup, keepPopup;  ///< the view files
    BIAnalyticsEvent loseProgress, milestoneCompleted, keepProgressPopup, keepProgressPurchase;
    AvatarRuleKind avatar;
    InterstitialPlacement interstitial;
    LossWarning loss;  ///< with a key of the texts
};

/// Counts the levels that are won in a row, for as long as the server's cycle lasts.
///
/// Wins lead from milestone to milestone, each with a reward that waits in the event's popup. Whoever gives a
/// level up begins anew, and is offered once to buy the old streak back. All of that is in the player's
/// record; marks of what has been shown are in the preferences, which are written together with it.
class BaseStreakFeature : public BaseFeature, public IProgressAtStake {
public:
    explicit BaseStreakFeature(StreakIdentity identity) : _identity(std::move(identity)) {}

    Event<> OnStartWinStreakEvent, OnFinishWinStreakEvent, OnMilestoneCompleted, OnWinStreakProgressRestored;

    /// A step of the sign-in: from now on the cycles come and go.
    void Init();

    bool IsActive() const;
    /// All rewards of the cycle have been handed over.
    bool IsComplete() const;
    /// There is something to lose.
    bool HasProgress() const { return IsActive() && !IsComplete() && State().wins > 0; }
    int64_t SecondsLeft() const;
    const StreakIdentity& Identity() const { return _identity; }
    const StreakMilestones& Milestones() const;
    WinStreakEventState& State() const;
    std::optional<LossWarning> WarnOfLoss() const override;

    void IncreaseProgress();
    void ResetProgress();

    /// Hands over the chest of the next milestone, once and for all. Calls back when the player has emptied
    /// it. False when there is none to get.
    bool CollectMilestone(std::function<void()> onReceived);
    void ShowInterstitial() { GetFeature<AdsFeature>()->ShowInterstitial(_identity.interstitial); }

    // A streak that was lost, until the player has decided.
    std::optional<WinStreakEventState> LostProgress() const;
    int GetKeepStreakPrice() const;
    bool CanRestoreProgressWithWatchingAd() const;
    /// False when the coins do not suffice.
    bool TryRestoreProgress();
    void RestoreProgressForAd(Done onComplete);
    void ForgetLostProgress();

    /// In the lobby: says that a cycle has begun, or opens the event when something waits in it.
    void CheckAndShowPopup();
    void ShowEventPopup(PopupDisplayMode mode = PopupDisplayMode::Regular);
    void ShowInfoPopup(std::function<void()> onClose = {});
    void ShowKeepYourStreakPopup(std::function<void()> onClose);

    // What the popups and the lobby's button remember until the next cycle.
    static constexpr char LastWins[] = "ws_last_wins", InfoShown[] = "ws_info_shown",
                          FirstTimeOpen[] = "ws_first_open", LastLobbyWins[] = "last_lobby_ws_wins",
                          AnnouncementShown[] = "WinStreakAnnouncementShown";
    int Remembered(const std::string& key) const;
    void Remember(const std::string& key, int value);
    /// True the first time in a cycle.
    bool IsFirstTime(const std::string& key);

    void Emit(BIAnalyticsEvent name, Value::Map properties, CurrencyFlowType flow = CurrencyFlowType::In,
              const Items& items = {}) const;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    const FeatureData<WinStreakContent>& Content() const;
    Preferences& Storage() const;
    void UpdateCycle();
    void StartCycle();
    void RestoreProgress(bool watchAd);
    bool CanDoubleRewards() const;
    void Show(std::shared_ptr<PopupControllerCore> popup, PopupDisplayMode mode, bool hasBlocker = false);

    const StreakIdentity _identity;
    std::shared_ptr<Timer> _timer;  ///< until the server has new settings
    Subscriptions _subscriptions;
};

class WinStreakFeature : public BaseStreakFeature {
public:
    WinStreakFeature();
};

class DragonStreakFeature : public BaseStreakFeature {
public:
    DragonStreakFeature();
};

}  // namespace vantrel
