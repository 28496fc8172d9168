#include "game/events/streak/base_streak_feature.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/ui/localized_text.h"
#include "game/events/streak/keep_your_streak_popup.h"
#include "game/events/streak/streak_event_popup.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/play/gameplay_feature.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char OldProgress[] = "WinStreakOldProgress";

}  // namespace

WinStreakFeature::WinStreakFeature()
    : BaseStreakFeature({.event = {.offers = &AdPlacementsData::winStreak,
                                   .milestoneCompleted = BIAnalyticsEvent::ws_milestone_completed,
                                   .interstitial = InterstitialPlacement::RewardWinStreak,
                                   .announcePopup = "WinStreakAnnouncePopup",
                                   .infoPopup = "WinStreakInfoPopup",
                                   .endedPopup = "WinStreakEventEndedPopup",
                                   .announcementShown = "WinStreakAnnouncementShown",
                                   .endShown = "WinStreakEventEndedShown",
                                   .suffix = ""},
                         .content = &StreakSettings::winStreak,
                         .state = &StreakRecord::winStreakEvent,
                         .eventPopup = "WinStreakEventPopup",
                         .keepPopup = "KeepYourStreakPopup",
                         .loseProgress = BIAnalyticsEvent::ws_lose_progress,
                         .keepProgressPopup = BIAnalyticsEvent::win_streak_keep_progress_popup,
                         .keepProgressPurchase = BIAnalyticsEvent::win_streak_keep_progress_purchase,
                         .flag = "is_win_streak",
                         .avatar = AvatarRuleKind::WinStreakRule,
                         .loss = {"pagoda", "Your pagoda of {0} wins in a row would go dark."},
                         .lossOfOneWin = "Your pagoda with its first win would go dark.",
                         .type = FeatureType::WinStreakFeature}) {}

DragonStreakFeature::DragonStreakFeature()
    : BaseStreakFeature(
          {.event = {.offers = &AdPlacementsData::dragonStreak,
                     .milestoneCompleted = BIAnalyticsEvent::ds_milestone_completed,
                     .interstitial = InterstitialPlacement::RewardDragonStreak,
                     .announcePopup = "DragonStreakAnnouncePopup",
                     .infoPopup = "DragonStreakInfoPopup",
                     .endedPopup = "DragonStreakEventEndedPopup",
                     .announcementShown = "WinStreakAnnouncementShown",
                     .endShown = "WinStreakEventEndedShown",
                     .suffix = "Dragon"},
           .content = &StreakSettings::dragonStreak,
           .state = &StreakRecord::dragonStreakEvent,
           .eventPopup = "DragonStreakEventPopup",
           .keepPopup = "KeepYourDragonStreakPopup",
           .loseProgress = BIAnalyticsEvent::ds_lose_progress,
           .keepProgressPopup = BIAnalyticsEvent::dragon_streak_keep_progress_popup,
           .keepProgressPurchase = BIAnalyticsEvent::dragon_streak_keep_progress_purchase,
           .flag = "is_dragon_streak",
           .avatar = AvatarRuleKind::DragonStreakRule,
           .loss = {"avatar_dragon", "The cloud dragon would fly off with your {0} wins in a row."},
           .lossOfOneWin = "The cloud dragon would fly off with your first win.",
           .type = FeatureType::DragonStreakFeature}) {}

void BaseStreakFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelEnded, [this](bool isWon) { isWon ? IncreaseProgress() : LoseProgress(); });
    const auto addKeys = [this](Value::Map& properties) { AddGenericWsBiAnalyticsParameters(properties); };
    Listen(gameplay->OnSendPlayEvent, addKeys);
    Listen(gameplay->OnSendEgsEvent, addKeys);
}

void BaseStreakFeature::AddGenericWsBiAnalyticsParameters(Value::Map& properties) const {
    if (!Settings()) return;
    const bool isOn = GetFeature<UserStateFeature>()->HasReached(Settings()->unlockLevel) && !IsComplete();
    properties.emplace_back(_identity.flag, isOn);
    if (!isOn) return;
    const std::string& suffix = _identity.event.suffix;
    properties.emplace_back("current_streak_id" + suffix, State().wins);
    properties.emplace_back("streak_required" + suffix,
                            WinsUpTo(Milestones(), State().lastClaimedMilestoneId + 1));
}

const StreakMilestones& BaseStreakFeature::Milestones() const {
    static const StreakMilestones none;
    return Settings() ? Settings()->milestones : none;
}

/// Each win is a step of the tower, and a milestone needs at least one.
void BaseStreakFeature::CheckSettings() {
    constexpr int highest = 1000;
    LeaveOutImpossible(&WinStreakContent::milestones, &WinStreakMilestone::winsRequired, highest);
}

bool BaseStreakFeature::IsUnlocked() const {
    return Settings() && GetFeature<GameContentFeature>()->IsOpen(true, Settings()->unlockLevel);
}

WinStreakEventState& BaseStreakFeature::State() const {
    return GetFeature<UserStateFeature>()->Part<StreakRecord>().*_identity.state;
}

bool BaseStreakFeature::IsComplete() const {
    return State().lastClaimedMilestoneId + 1 >= static_cast<int>(Milestones().size());
}

void BaseStreakFeature::BeginCycle() {
    for (const char* key : {OldProgress, LastWins, InfoShown, FirstTimeOpen}) Forget(key);
    State() = {.lastClaimedMilestoneId = -1};
}

Value::Map BaseStreakFeature::DetailsOfReward() const {
    return {{"milestone_id", WaitingMilestone(Milestones(), State())}};
}

std::optional<LossWarning> BaseStreakFeature::WarnOfLoss() const {
    if (!HasProgress()) return std::nullopt;
    return LossWarning{.sprite = _identity.loss.sprite,
                       .text = State().wins == 1
                                   ? Localized(_identity.lossOfOneWin)
                                   : Localized(_identity.loss.text, {std::to_string(State().wins)}),
                       .isWorthAsking = false};
}

/// Summaries of won levels never choose a streak: they show it in a strip of its own.
std::optional<MilestoneProgressData> BaseStreakFeature::TryGetMilestoneProgress() const {
    const int wins = State().wins;
    const auto milestone = static_cast<size_t>(MilestoneOfWin(Milestones(), wins));
    if (!IsActive() || milestone >= Milestones().size()) return std::nullopt;
    return MilestoneProgressData{.Icon = _identity.loss.sprite,
                                 .Current = wins,
                                 .Target = Milestones()[milestone].winsRequired,
                                 .Update = 1,
                                 .Reward = FromGameContentItem(Milestones()[milestone].reward)};
}

/// Saved by whoever has won the level, together with the next one.
void BaseStreakFeature::IncreaseProgress() {
    if (IsActive()) State().wins = std::min(State().wins + 1, AllWins(Milestones()));
}

/// The last streak that was lost is the one for sale.
void BaseStreakFeature::LoseProgress() {
    if (!HasProgress()) return;
    WinStreakEventState& state = State();
    const int lost = state.wins;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        Storage().SetText(OldProgress + _identity.event.suffix, ToJson(state));
        state.wins = state.doubleRewardsUsed = 0;
        state.isReset = true;
    });
    Emit(_identity.loseProgress, {{"wins_lost", Value(lost)}});
}

bool BaseStreakFeature::CollectMilestone(const RewardCardsView* from, std::function<void()> onReceived) {
    const int id = IsActive() ? WaitingMilestone(Milestones(), State()) : -1;
    if (id < 0) return false;
    HandOver(
        FromGameContentItem(Milestones()[static_cast<size_t>(id)].reward), from,
        [this, id] { CompleteMilestone(id); }, std::move(onReceived));
    OnStateUpdated.Raise();
    return true;
}

void BaseStreakFeature::CompleteMilestone(int id) {
    State().lastClaimedMilestoneId = id;
    State().isReset = false;
    if (IsComplete()) GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(_identity.avatar);
}

void BaseStreakFeature::SkipWs() {
    if (!IsOffered()) return;
    GetFeature<UserStateFeature>()->SaveTogether(
        [this] { CompleteMilestone(static_cast<int>(Milestones().size()) - 1); });
    OnStateUpdated.Raise();
}

std::vector<TesterCommand> WinStreakFeature::Commands() {
    const auto both = [this](void (BaseStreakFeature::*change)()) {
        return [this, change](const std::string&) {
            for (BaseStreakFeature* streak : Features()->All<BaseStreakFeature>()) (streak->*change)();
            GetFeature<UserStateFeature>()->SaveUserData();
        };
    };
    return {{"add_ws", "one more win in a row", both(&BaseStreakFeature::IncreaseProgress)},
            {"reset_ws", "the streaks are lost", both(&BaseStreakFeature::LoseProgress)},
            {"skip_ws", "the streaks are complete", both(&BaseStreakFeature::SkipWs)}};
}

/// Rewards are handed out in the tower only, and the tower is gone. Whoever has reached the top knows it.
CycleEnd BaseStreakFeature::HowItEnds() const {
    return {.isWorthTelling = State().wins > 0 && !IsComplete()};
}

std::optional<WinStreakEventState> BaseStreakFeature::LostProgress() const {
    const std::string text = Storage().GetText(OldProgress + _identity.event.suffix);
    WinStreakEventState lost;
    if (text.empty()) return std::nullopt;
    if (FromJson(text, lost)) return lost;
    Debugger::LogError("a lost streak cannot be read", text);
    return std::nullopt;
}

void BaseStreakFeature::ForgetLostProgress() {
    Forget(OldProgress);
    Storage().Save();
    OnStateUpdated.Raise();
}

int BaseStreakFeature::GetKeepStreakPrice() const {
    const auto lost = LostProgress();
    return PriceToKeep(Milestones(), lost ? lost->wins : State().wins);
}

bool BaseStreakFeature::CanRestoreProgressWithWatchingAd() const {
    if (!(GetFeature<AdsFeature>()->Offers().*_identity.event.offers).continueStreak || !Settings())
        return false;
    const int limit = Settings()->adSettings.maxContinueMilestone;
    const auto lost = LostProgress();
    return limit == 0 || (lost && lost->wins < limit);
}

bool BaseStreakFeature::TryRestoreProgress() {
    if (!GetService<InventoryService>()->CanWithdraw(Some(ItemType::Coins, GetKeepStreakPrice())))
        return false;
    RestoreProgress(false);
    return true;
}

void BaseStreakFeature::RestoreProgressForAd(Done onComplete) {
    GetFeature<AdsFeature>()->ShowRewarded("Keep your streak popup", [=, this](const Result& result) {
        if (result.Success()) RestoreProgress(true);
        Report(onComplete, result);
    });
}

/// The old streak comes back in the same save in which its price goes and it stops being for sale. Nobody
/// pays for one whose week has ended meanwhile.
void BaseStreakFeature::RestoreProgress(bool watchAd) {
    const auto lost = LostProgress();
    if (!lost || !IsActive()) return;
    const int price = GetKeepStreakPrice();
    const Items paid = watchAd ? Items() : Some(ItemType::Coins, price);
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        WinStreakEventState& state = State();
        state.lastClaimedMilestoneId = std::max(state.lastClaimedMilestoneId, lost->lastClaimedMilestoneId);
        state.wins = std::max(state.wins, lost->wins);
        state.isReset = false;
        if (!watchAd) GetService<InventoryService>()->Withdraw(paid);
        Forget(OldProgress);
    });
    OnStateUpdated.Raise();
    Emit(_identity.keepProgressPurchase, {{"watch_ad", Value(watchAd)}, {"keep_streak_price", Value(price)}},
         CurrencyFlowType::Out, paid);
}

bool BaseStreakFeature::HasNews() const {
    return LostProgress() || WaitingMilestone(Milestones(), State()) >= 0;
}

LobbyProgress BaseStreakFeature::TakeLobbyProgress() {
    const int wins = State().wins, known = Remembered(LastLobbyWins), seen = LostProgress() ? 0 : known;
    const auto progress = [this](int count) { return ProgressToReward(Milestones(), State(), count); };
    if (wins != known) Remember(LastLobbyWins, wins);
    return {progress(std::min(seen, wins)), progress(wins), std::max(wins - seen, 0), ""};
}

void BaseStreakFeature::ShowEventPopup(PopupDisplayMode mode) {
    Show(GetService<ControllerFactory>()->Create<WinStreakEventPopupController>(*this), mode,
         TouchBeside::GoesThrough);
}

void BaseStreakFeature::ShowKeepYourStreakPopup(std::function<void()> onClose) {
    auto popup = GetService<ControllerFactory>()->Create<KeepYourStreakPopupController>(*this);
    popup->Closed = [this, onClose] {
        ForgetLostProgress();
        onClose();
    };
    Show(std::move(popup), PopupDisplayMode::OnTopShowPrevious, TouchBeside::DoesNothing);
}

}  // namespace vantrel
