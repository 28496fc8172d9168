/*
 * Runs the two streak events, which share all their code and differ only in the _identity that
 * each constructor fills. UpdateCycle starts a cycle when the server's end time is new and sets a
 * timer for its end. Won levels raise the wins up to the last milestone; a lost one sets them to
 * zero and puts the old state aside in the preferences, from where coins or an ad can bring it
 * back. CollectMilestone pays the waiting milestone as a chest. State lives in the player's
 * record, so the record must be loaded before State is used.
 */
#include "game/streak/base_streak_feature.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/flow/timer_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/chest/chest_item_feature.h"
#include "game/clock/date_time_utils.h"
#include "game/content/game_content_feature.h"
#include "game/inventory/inventory_service.h"
#include "game/play/gameplay_feature.h"
#include "game/profile/edit_profile_feature.h"
#include "game/progress/level_feature.h"
#include "game/states/state_ids.h"
#include "game/streak/streak_event_popup.h"
#include "game/streak/streak_notices.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

namespace {

// Holds the lost streak as JSON. Like the other keys it gets the streak's suffix, as in
// "WinStreakOldProgressDragon", so that the two events don't overwrite each other.
constexpr char OldProgress[] = "WinStreakOldProgress";

Items Coins(int amount) {
    Items coins;
    coins._coins = {{amount}};
    return coins;
}

}  // namespace

// The member pointers choose this event's part of the content, the player's record and the ad
// offers, so that the base class needs no case for each streak.
WinStreakFeature::WinStreakFeature()
    : BaseStreakFeature({.suffix = "",
                         .contentName = "winStreak",
                         .content = &GameContentData::winStreak,
                         .state = &UserStateData::winStreakEvent,
                         .offers = &AdPlacementsData::winStreak,
                         .eventPopup = "WinStreakEventPopup",
                         .infoPopup = "WinStreakInfoPopup",
                         .announcePopup = "WinStreakAnnouncePopup",
                         .keepPopup = "KeepYourStreakPopup",
                         .loseProgress = BIAnalyticsEvent::ws_lose_progress,
                         .milestoneCompleted = BIAnalyticsEvent::ws_milestone_completed,
                         .keepProgressPopup = BIAnalyticsEvent::win_streak_keep_progress_popup,
                         .keepProgressPurchase = BIAnalyticsEvent::win_streak_keep_progress_purchase,
                         .avatar = AvatarRuleKind::WinStreakRule,
                         .interstitial = InterstitialPlacement::RewardWinStreak,
                         .loss = {"pagoda", "Your pagoda of {0} wins in a row would go dark."}}) {}

// A further streak needs only such a constructor. Its suffix must differ from the others', or they
// would share their remembered values.
DragonStreakFeature::DragonStreakFeature()
    : BaseStreakFeature(
          {.suffix = "Dragon",
           .contentName = "dragonStreak",
           .content = &GameContentData::dragonStreak,
           .state = &UserStateData::dragonStreakEvent,
           .offers = &AdPlacementsData::dragonStreak,
           .eventPopup = "DragonStreakEventPopup",
           .infoPopup = "DragonStreakInfoPopup",
           .announcePopup = "DragonStreakAnnouncePopup",
           .keepPopup = "KeepYourDragonStreakPopup",
           .loseProgress = BIAnalyticsEvent::ds_lose_progress,
           .milestoneCompleted = BIAnalyticsEvent::ds_milestone_completed,
           .keepProgressPopup = BIAnalyticsEvent::dragon_streak_keep_progress_popup,
           .keepProgressPurchase = BIAnalyticsEvent::dragon_streak_keep_progress_purchase,
           .avatar = AvatarRuleKind::DragonStreakRule,
           .interstitial = InterstitialPlacement::RewardDragonStreak,
           .loss = {"icon_dragon", "The cloud dragon would fly off with your {0} wins in a row."}}) {}

// Only listens here; content and the player's record are first touched in Init or when a level
// ends.
void BaseStreakFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    _subscriptions.push_back(
        gameplay->OnLevelEnded.Add([this](bool isWon) { isWon ? IncreaseProgress() : ResetProgress(); }));
}

void BaseStreakFeature::Dispose() {
    _subscriptions.clear();
    TimerService::StopTimer(_timer);
}

// Needs the content and the player's record. A new level may open the event, so each level change
// looks at the cycle again.
void BaseStreakFeature::Init() {
    UpdateCycle();
    _subscriptions.push_back(GetFeature<LevelFeature>()->OnLevelUpdated.Add([this](int) { UpdateCycle(); }));
}

const FeatureData<WinStreakContent>& BaseStreakFeature::Content() const {
    return GetFeature<GameContentFeature>()->Content().*_identity.content;
}

const StreakMilestones& BaseStreakFeature::Milestones() const {
    // Callers get a reference, so the empty list must outlive the call.
    static const StreakMilestones none;
    return Content().data ? Content().data->milestones : none;
}

WinStreakEventState& BaseStreakFeature::State() const {
    return GetFeature<UserStateFeature>()->UserStateData()->*_identity.state;
}

Preferences& BaseStreakFeature::Storage() const {
    return *GetService<ControllerFactory>()->GetScene().Engine().preferences;
}

int64_t BaseStreakFeature::SecondsLeft() const {
    return DateTimeUtils::SecondsLeft(Content().nextUpdateAt.value_or(0));
}

// Four conditions in one: the content is open to this player, it has data, it has milestones and
// its time is not over. Code that passes this check may read Content().data.
bool BaseStreakFeature::IsActive() const {
    return GetFeature<GameContentFeature>()->IsOpen(Content()) && !Milestones().empty() && SecondsLeft() > 0;
}

// Ids count from 0 and -1 means none claimed: with five milestones, claiming id 4 completes the
// event. Without milestones it counts as complete.
bool BaseStreakFeature::IsComplete() const {
    return State().lastClaimedMilestoneId + 1 >= static_cast<int>(Milestones().size());
}

/// The player may have come far enough, or the server may have begun something new.
void BaseStreakFeature::UpdateCycle() {
    // The old timer is stopped and forgotten first, since the early return below would otherwise
    // leave it running, and repeated calls would pile up timers.
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    const auto& content = Content();
    if (!content.data || !content.nextUpdateAt) return;
    // The end time serves as the cycle's mark. StartCycle stores it, so later calls in the same
    // cycle leave the progress alone.
    if (IsActive() && State().endTime != *content.nextUpdateAt) StartCycle();
    // The server's clock and ours need not agree to the second.
    constexpr int64_t shortestWait = 5;
    _timer = GetService<TimerService>()->StartTimer(
        static_cast<float>(std::max(SecondsLeft() + 1, shortestWait)),
        [this] {
            OnFinishWinStreakEvent.Raise();
            // The renewed content leads back to UpdateCycle, which starts the next cycle or only
            // sets the timer again.
            GetFeature<GameContentFeature>()->Renew(_identity.contentName, _identity.content,
                                                    [this] { UpdateCycle(); });
        },
        {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
}

void BaseStreakFeature::StartCycle() {
    Preferences& storage = Storage();
    // What was shown, remembered or lost in the former cycle must not carry over into the new one.
    for (const char* key : {AnnouncementShown, OldProgress, LastWins, InfoShown, FirstTimeOpen})
        storage.Delete(key + _identity.suffix);
    // The fields not named here go back to their defaults, so wins and used doublings of the last
    // cycle are gone. UpdateCycle has made sure that nextUpdateAt is set.
    State() = {.lastClaimedMilestoneId = -1, .endTime = *Content().nextUpdateAt};
    GetFeature<UserStateFeature>()->SaveUserData();
    OnStartWinStreakEvent.Raise();
}

std::optional<LossWarning> BaseStreakFeature::WarnOfLoss() const {
    if (!HasProgress()) return std::nullopt;
    return LossWarning{_identity.loss.sprite, Localized(_identity.loss.text, {std::to_string(State().wins)})};
}

/// Saved by whoever has won the level, together with the next one.
void BaseStreakFeature::IncreaseProgress() {
    // Stops at the wins that the last milestone needs: if that is 20, a win at 20 leaves 20.
    if (IsActive()) State().wins = std::min(State().wins + 1, AllWins(Milestones()));
}

void BaseStreakFeature::ResetProgress() {
    if (!HasProgress()) return;
    WinStreakEventState& state = State();
    // Kept for analytics, because state refers to the live record and its wins are zero after the
    // save.
    const int lost = state.wins;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        // The copy must be written before the wins are cleared. A streak of 7 is stored as 7, and
        // the record then says 0. Claimed milestones stay in the record.
        Storage().SetText(OldProgress + _identity.suffix, ToJson(state));
        state.wins = state.doubleRewardsUsed = 0;
        state.isReset = true;
    });
    Emit(_identity.loseProgress, {{"wins_lost", Value(lost)}});
}

bool BaseStreakFeature::CollectMilestone(std::function<void()> onReceived) {
    // No milestone waits outside an active cycle; the -1 then ends the call before anything is
    // paid.
    const int id = IsActive() ? WaitingMilestone(Milestones(), State()) : -1;
    if (id < 0) return false;
    const WinStreakMilestone& milestone = Milestones()[static_cast<size_t>(id)];
    Items chest;
    chest._chests = {{1, "", RewardOf(milestone)}};
    // Shared by the two callbacks, which outlive this call: the first sets it when the reward is
    // doubled, the second reports it.
    const auto isDoubled = std::make_shared<bool>(false);
    auto* chests = GetFeature<ChestItemFeature>();
    // Only rewards of the type "chest" can be doubled. Both callbacks are set before the deposit
    // below, so that the chest finds them in place.
    if (milestone.reward.type == "chest" && CanDoubleRewards()) {
        chests->ActivateDoubleRewardForTheNextChest([this, isDoubled] {
            *isDoubled = true;
            ++State().doubleRewardsUsed;
        });
    }
    chests->SetChestRewardDeposited([this, id, chest, isDoubled, onReceived] {
        Emit(_identity.milestoneCompleted, {{"milestone_id", Value(id)}, {"watch_ad", Value(*isDoubled)}},
             CurrencyFlowType::In, chest);
        onReceived();
    });
    // The claim and the chest go into one save, so that a milestone can neither be paid twice nor
    // be marked without its chest.
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        State().lastClaimedMilestoneId = id;
        State().isReset = false;
        GetService<InventoryService>()->Deposit(chest);
    });
    OnMilestoneCompleted.Raise();
    // Asked after the claim is stored, so the last milestone already counts. The finish is then
    // announced without waiting for the timer.
    if (IsComplete()) {
        GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(_identity.avatar);
        OnFinishWinStreakEvent.Raise();
    }
    return true;
}

bool BaseStreakFeature::CanDoubleRewards() const {
    // Content().data must exist; CollectMilestone gets here only with a milestone taken from it. A
    // limit of 0 means no limit, while 2 allows the doubling at 0 and 1 used.
    const int limit = Content().data->adSettings.maxDoubleRewardsPerCycle;
    return (GetFeature<AdsFeature>()->Offers().*_identity.offers).doubleRewards &&
           (limit == 0 || State().doubleRewardsUsed < limit);
}

std::optional<WinStreakEventState> BaseStreakFeature::LostProgress() const {
    const std::string text = Storage().GetText(OldProgress + _identity.suffix);
    WinStreakEventState lost;
    if (text.empty()) return std::nullopt;
    if (FromJson(text, lost)) return lost;
    // Text that can't be read is logged and treated like no lost streak, so that callers need only
    // one check.
    Debugger::LogError("a lost streak cannot be read", text);
    return std::nullopt;
}

void BaseStreakFeature::ForgetLostProgress() {
    Storage().Delete(OldProgress + _identity.suffix);
    // Saved at once, as no save of the player's record goes with it.
    Storage().Save();
}

int BaseStreakFeature::GetKeepStreakPrice() const {
    const auto lost = LostProgress();
    // The price follows the lost wins while they are on offer, otherwise the present ones.
    return PriceToKeep(Milestones(), lost ? lost->wins : State().wins);
}

bool BaseStreakFeature::CanRestoreProgressWithWatchingAd() const {
    if (!(GetFeature<AdsFeature>()->Offers().*_identity.offers).continueStreak || !Content().data)
        return false;
    const int limit = Content().data->adSettings.maxContinueMilestone;
    const auto lost = LostProgress();
    // A limit of 10 lets an ad bring back 9 wins but not 10; a limit of 0 allows any number.
    return limit == 0 || (lost && lost->wins < limit);
}

bool BaseStreakFeature::TryRestoreProgress() {
    // The ability to pay is settled here, because RestoreProgress withdraws without asking again.
    if (!GetService<InventoryService>()->CanWithdraw(Coins(GetKeepStreakPrice()))) return false;
    RestoreProgress(false);
    return true;
}

void BaseStreakFeature::RestoreProgressForAd(Done onComplete) {
    GetFeature<AdsFeature>()->ShowRewarded("Keep your streak popup", [=, this](const Result& result) {
        // An ad that failed restores nothing, but the caller hears the result in both cases.
        if (result.Success()) RestoreProgress(true);
        Report(onComplete, result);
    });
}

/// The old streak comes back in the same save in which its price goes and it stops being for sale.
void BaseStreakFeature::RestoreProgress(bool watchAd) {
    const auto lost = LostProgress();
    if (!lost) return;
    // Worked out before the save, which deletes the lost streak that the price depends on.
    const int price = GetKeepStreakPrice();
    const Items paid = watchAd ? Items() : Coins(price);
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        WinStreakEventState& state = State();
        // The larger value wins, as the player may have gone on since: 7 lost and 2 new wins give
        // 7, not 9. The same for the claimed id keeps a paid milestone from being offered again.
        state.lastClaimedMilestoneId = std::max(state.lastClaimedMilestoneId, lost->lastClaimedMilestoneId);
        state.wins = std::max(state.wins, lost->wins);
        state.isReset = false;
        if (!watchAd) GetService<InventoryService>()->Withdraw(paid);
        Storage().Delete(OldProgress + _identity.suffix);
    });
    OnWinStreakProgressRestored.Raise();
    // The price is reported for an ad as well, though paid is then empty and no coins have gone.
    Emit(_identity.keepProgressPurchase, {{"watch_ad", Value(watchAd)}, {"keep_streak_price", Value(price)}},
         CurrencyFlowType::Out, paid);
}

void BaseStreakFeature::CheckAndShowPopup() {
    if (!IsActive() || IsComplete()) return;
    // The announcement goes before anything else in a cycle; StartCycle deletes its mark. After
    // that the event popup comes up by itself only when a lost streak or a milestone waits.
    if (Remembered(AnnouncementShown) == 0)
        Show(GetService<ControllerFactory>()->Create<WinStreakAnnouncePopupController>(*this),
             PopupDisplayMode::Regular, true);
    else if (LostProgress() || WaitingMilestone(Milestones(), State()) >= 0)
        ShowEventPopup();
}

void BaseStreakFeature::ShowEventPopup(PopupDisplayMode mode) {
    Show(GetService<ControllerFactory>()->Create<WinStreakEventPopupController>(*this), mode);
}

void BaseStreakFeature::ShowInfoPopup(std::function<void()> onClose) {
    auto popup = GetService<ControllerFactory>()->Create<WinStreakInfoPopupController>(*this);
    popup->Closed = std::move(onClose);
    Show(std::move(popup), PopupDisplayMode::OnTopShowPrevious, true);
}

void BaseStreakFeature::ShowKeepYourStreakPopup(std::function<void()> onClose) {
    auto popup = GetService<ControllerFactory>()->Create<KeepYourStreakPopupController>(*this);
    popup->Closed = [this, onClose] {
        // Closing ends the offer, whatever the player chose. After a restore the copy is already
        // gone, and deleting it again changes nothing.
        ForgetLostProgress();
        onClose();
    };
    Show(std::move(popup), PopupDisplayMode::OnTopShowPrevious, true);
}

void BaseStreakFeature::Show(std::shared_ptr<PopupControllerCore> popup, PopupDisplayMode mode,
                             bool hasBlocker) {
    auto options = std::make_shared<PopupOptions>();
    options->AllowOnState(StateId::Lobby);
    // These popups close only through their own controls, so a stray tap or the back key can't end
    // an offer.
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    options->CreateBlocker = hasBlocker;
    GetService<PopupService>()->Show(std::move(popup), mode, {}, options);
}

int BaseStreakFeature::Remembered(const std::string& key) const {
    return Storage().GetInt(key + _identity.suffix);
}

void BaseStreakFeature::Remember(const std::string& key, int value) {
    Storage().SetInt(key + _identity.suffix, value);
    Storage().Save();
}

// Asking also marks the key: the first call gives true, and later ones false until the key is
// deleted or set to 0.
bool BaseStreakFeature::IsFirstTime(const std::string& key) {
    if (Remembered(key) != 0) return false;
    Remember(key, 1);
    return true;
}

void BaseStreakFeature::Emit(BIAnalyticsEvent name, Value::Map properties, CurrencyFlowType flow,
                             const Items& items) const {
    // Without analytics the event is dropped and the streak goes on. The properties come by value,
    // so the currency can be added without touching the caller's map.
    auto* analytics = Services()->Find<IBIAnalyticsService>();
    if (!analytics) return;
    analytics->AddCurrencyProperties(flow, items, properties);
    analytics->Emit(name, EventCategory::completed, std::move(properties));
}

}  // namespace vantrel
