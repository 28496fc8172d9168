#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/debugger.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/named_view.h"
#include "framework/popups/popup_state.h"
#include "game/events/base/cycle_end.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/chest/chest_giver.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/people/profile/unlock_rules.h"
#include "game/player/content/content_cycle.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

struct AdFlagsCommon;
class PopupControllerCore;
class Preferences;
class PackageViewV2;

/// What sets an event apart from the others.
struct LiveEventIdentity {
    // What others know of the event; any of these three may be missing.
    AdFlagsCommon AdPlacementsData::*offers = nullptr;
    std::optional<BIAnalyticsEvent> MilestoneCompleteEventName;
    std::optional<InterstitialPlacement> interstitial;
    std::optional<AvatarRuleKind> avatar;  ///< that each reward brings nearer
    NamedView AnnouncePopupAsset, InfoPopup;
    NamedView EventEndedPopup;  ///< none where nothing is told of the end
    // The preferences in which it is noted that these popups were shown; empty where the player's record says
    // so.
    std::string announcementShown, endShown;
    std::string EventSuffix;     ///< ends all its keys in the preferences
    bool closesEasily = false;   ///< the back key closes its popups, and so does a touch beside them
    bool wantsAnAnswer = false;  ///< a touch beside its announcement does nothing
};

/// How far the player is on the way to the next reward, for the event's button in the lobby.
struct LobbyProgress {
    float before = 0, now = 0;  ///< parts of the way, from 0 to 1
    int gained = 0;             ///< since the player has last seen the button
    std::string icon;           ///< empty for the one that the view has
};

/// The reward as the player gets it in the end, when all chests are open.
Items Unpacked(Items reward);

/// An event that comes and goes in cycles, as the server says. To add one, see `LiveEventOf` below.
///
/// The player's record has the progress, and the end of the cycle that it belongs to. Marks of what has been
/// shown are in the preferences, which are written together with it.
class LiveEventFeature : public BaseFeature, public ILobbyPopupSource, public IChestGiver {
public:
    explicit LiveEventFeature(LiveEventIdentity identity) : _identity(std::move(identity)) {}

    const LiveEventIdentity& Identity() const { return _identity; }

    /// Raised when something has changed that the lobby's button shows.
    Event<> OnStateUpdated;

    using BaseFeature::Init;
    /// Lets the cycles come and go from now on. A step of the sign-in.
    void Init();

    /// Whether a cycle is on, and the player takes part in it.
    bool IsActive() const;
    /// Whether the lobby leads to the event.
    virtual bool IsOffered() const { return IsActive(); }
    int64_t GetRemainingTime() const;

    /// Says in the lobby how a cycle has ended or that one has begun, or opens the event when something waits
    /// in it.
    void CheckAndShowPopup() override;
    LobbyTurn Turn() const override { return LobbyTurn::Events; }
    virtual void ShowEventPopup(PopupDisplayMode mode = PopupDisplayMode::Regular) = 0;
    void ShowInfoPopup(std::function<void()> onClose = {}, std::function<void()> onSeen = {});
    /// Explains the event unless that has been seen, which the preferences note under this key.
    void ShowInfoOnce(const std::string& key, std::function<void()> next);
    /// Calls back when the advertisement is over, at once when none comes.
    void ShowInterstitial(std::function<void()> onComplete = {}) {
        if (_identity.interstitial)
            GetFeature<AdsFeature>()->ShowInterstitial(*_identity.interstitial, std::move(onComplete));
        else if (onComplete)
            onComplete();
    }

    /// What the lobby's button shows now.
    virtual LobbyProgress GetLobbyProgress() const = 0;
    virtual void SetLobbyProgressSeen() = 0;
    /// The same, and notes that the player has seen it.
    LobbyProgress TakeLobbyProgress();

    virtual bool IsAnnounced() const { return Remembered(_identity.announcementShown) != 0; }
    virtual void SetAnnounced() { Remember(_identity.announcementShown, 1); }

    /// Whether something waits for the player in the event's popup.
    virtual bool HasNews() const = 0;

    /// The first cycle whose end the player has not heard of; none without any.
    const CycleEnd* UntoldEnd() const;
    /// Notes that the player knows of this end, and pays its reward. Only the first call does anything.
    /// `onReceived` comes when the player has taken it, at once without any.
    void CloseCycle(
        CycleEnd end, const PackageViewV2* from = nullptr, std::function<void()> onReceived = [] {});

    // Numbers in the preferences.
    int Remembered(const std::string& key) const;
    void Remember(const std::string& key, int value);
    /// Whether it is the first time that this is asked with this key.
    bool IsFirstTime(const std::string& key);

    void OnChestDoubled(const Value& details) override;
    void OnChestReceived(const ChestItem& chest, const Value& details, bool isDoubled) override;

protected:
    /// The cycle as the server says it now.
    struct Schedule {
        const BaseGameContentFeature* settings = nullptr;
        int64_t end = 0;  ///< of the cycle, or of the pause between two
        int maxDoubleRewards = 0;
    };
    /// The event's part of the player's record.
    struct Cycle {
        int64_t& end;
        int& doubleRewardsUsed;
    };
    virtual Schedule Now() const = 0;
    /// Waits for the end of the cycle or of the pause, and then for the next settings.
    virtual void AwaitNext(std::function<void()> onRenewed, std::function<void()> onOver) = 0;
    virtual Cycle Record() const = 0;
    /// Whether the player has come far enough, and the event is on.
    virtual bool IsUnlocked() const { return GetFeature<GameContentFeature>()->IsOpen(Now().settings); }
    virtual bool HasMilestones() const = 0;
    /// Leaves out what makes no sense in the settings that have just come, so that no screen meets it.
    virtual void CheckSettings() = 0;
    /// What is reported about the next reward.
    virtual Value::Map DetailsOfReward() const = 0;
    /// The end that the player would hear of if the cycle ended now. By default there is none, and all
    /// progress is gone with the cycle.
    virtual CycleEnd HowItEnds() const { return {}; }
    /// Forgets what must not count until the next cycle. Saved afterwards.
    virtual void OnCycleEnded(const CycleEnd&) {}
    /// Notes what else belongs to the reward that was handed over with an end. Saved afterwards.
    virtual void OnEndPaid(const CycleEnd&) {}
    /// Forgets the progress of the last cycle. Saved afterwards.
    virtual void BeginCycle() = 0;
    /// Updates whatever runs within the cycle.
    virtual void OnCycleUpdated() {}

    /// Hands over a reward in the same save as the change that marks it as paid. It flies from the cards on
    /// which the player sees it, if any, and a chest opens in a popup of its own. Calls back when the player
    /// has taken it.
    void TryDepositRewardWithDoubleOption(const Items& reward, const PackageViewV2* from,
                                          const std::function<void()>& markAsPaid,
                                          std::function<void()> onReceived);

    /// Looks whether the server has begun something new, or the player has come far enough.
    void UpdateCycle();
    /// Ends the cycle that is on before its time; for testers.
    void EndCycle();
    /// What a touch beside a popup does.
    enum class TouchBeside { GoesThrough, DoesNothing, Closes };
    /// Shows one of the event's windows. They all go with the event, and none comes without it.
    void Show(std::shared_ptr<PopupControllerCore> popup, PopupDisplayMode mode, TouchBeside touchBeside);
    /// What is to follow a window or a reward, but not the end of the cycle that is on.
    std::function<void()> WithinCycle(std::function<void()> next) const;
    Preferences& Storage() const;
    void Forget(const std::string& key);

private:
    bool IsOpen() const;
    bool HasEnded() const;
    void ReturnFromLaterCycle();
    void EnterCycle();
    std::vector<CycleEnd>& Ends() const;
    bool IsUntold(const CycleEnd& end) const;
    /// The end of the cycle that the record belongs to.
    CycleEnd& Ending() const;
    void ForgetEnd(const CycleEnd& end);
    void KeepEnding() const;
    bool CanDoubleRewards() const;
    void Pay(const Items& reward, const Value::Map& details, const PackageViewV2* from,
             const std::function<void()>& markAsPaid, std::function<void()> onReceived);
    void SendAnalytics(const Items& received, Value::Map details, bool isDoubled) const;
    void TellOfEnd(const CycleEnd& cycle);
    void ShowInTurn(std::shared_ptr<PopupControllerCore> popup, PopupDisplayMode mode,
                    TouchBeside touchBeside);

    const LiveEventIdentity _identity;
    std::set<int64_t> _farewells;  ///< the ends whose popup waits or is there
};

/// An event with its own settings, as all events are. To add one, make a folder beside the others, with
/// 1. records: its settings with `adSettings`, which content/server/features.json sends, and its part of the
///    player's record;
/// 2. a feature from this class, which says what is won and when there is news;
/// 3. its popups, with the view files that its `LiveEventIdentity` names;
/// 4. a room.cpp with the feature, the views and the lobby's button, which LobbyHome.json places;
/// 5. a line in game/events/wing.h, which opens the room.
template <class TSettings, class TContent>
class LiveEventOf : public LiveEventFeature {
public:
    using Place = FeatureData<TContent> TSettings::*;

    LiveEventOf(LiveEventIdentity identity, Place place)
        : LiveEventFeature(std::move(identity)), _place(place) {}

    std::string GiverName() const final { return std::string(KeyOf(_place)); }

protected:
    /// The event's settings. None while the server has not sent any.
    const TContent* Settings() const { return GetFeature<GameContentFeature>()->Settings(_place); }
    Schedule Now() const final {
        const TContent* settings = Settings();
        const auto& content = GetFeature<GameContentFeature>()->GameContent(_place);
        return {settings, content.nextUpdateAt.value_or(0),
                settings ? settings->adSettings.maxDoubleRewardsPerCycle : 0};
    }
    void AwaitNext(std::function<void()> onRenewed, std::function<void()> onOver) final {
        _cycle.Follow(_place, *GetFeature<GameContentFeature>(), *GetService<TimerService>(),
                      std::move(onRenewed), std::move(onOver));
    }
    /// Makes the settings fit for this game; for `CheckSettings`.
    ///
    /// An event with a reward that only a newer game knows waits for that one, since its step would count as
    /// paid here. What was won before comes all the same.
    template <class T>
    void CheckSteps(std::vector<T> TContent::*steps) {
        auto& settings = GetFeature<GameContentFeature>()->GameContent(_place).data;
        if (settings &&
            !std::ranges::all_of((*settings).*steps, [](const T& step) { return IsKnown(step.reward); }))
            settings.reset();
    }

private:
    static bool IsKnown(const std::vector<ItemGameContent>& reward) { return AreAllKnown(reward); }
    /// A step may also have none.
    static bool IsKnown(const ItemGameContent& reward) {
        return reward.type.empty() || AreAllKnown({reward});
    }

    const Place _place;
    ContentCycle _cycle;
};

}  // namespace vantrel
