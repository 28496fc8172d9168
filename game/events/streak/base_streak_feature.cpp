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

constexpr char WinStreakOldProgress[] = "WinStreakOldProgress";

}  // namespace

WinStreakFeature::WinStreakFeature()
    : BaseStreakFeature({.event = {.offers = &AdPlacementsData::winStreak,
                                   .MilestoneCompleteEventName = BIAnalyticsEvent::ws_milestone_completed,
                                   .interstitial = InterstitialPlacement::RewardWinStreak,
                                   .AnnouncePopupAsset = "WinStreakAnnouncePopup",
                                   .InfoPopup = "WinStreakInfoPopup",
                                   .EventEndedPopup = "WinStreakEventEndedPopup",
                                   .announcementShown = "WinStreakAnnouncementShown",
                                   .endShown = "WinStreakEventEndedShown",
                                   .EventSuffix = ""},
                         .GameContentField = &StreakSettings::winStreak,
                         .state = &StreakRecord::winStreakEvent,
                         .MainPopup = "WinStreakEventPopup",
                         .KeepYourStreakAsset = "KeepYourStreakPopup",
                         .LoseProgressEventName = BIAnalyticsEvent::ws_lose_progress,
                         .KeepProgressPopupEventName = BIAnalyticsEvent::win_streak_keep_progress_popup,
                         .KeepProgressPurchaseEventName = BIAnalyticsEvent::win_streak_keep_progress_purchase,
                         .StreakParameter = "is_win_streak",
                         .avatar = AvatarRuleKind::WinStreakRule,
                         .loss = {"pagoda", "Your pagoda of {0} wins in a row would go dark."},
                         .lossOfOneWin = "Your win in the pagoda would be lost.",
                         .type = FeatureType::WinStreakFeature}) {}

DragonStreakFeature::DragonStreakFeature()
    : BaseStreakFeature(
          {.event = {.offers = &AdPlacementsData::dragonStreak,
                     .MilestoneCompleteEventName = BIAnalyticsEvent::ds_milestone_completed,
                     .interstitial = InterstitialPlacement::RewardDragonStreak,
                     .AnnouncePopupAsset = {"DragonStreakAnnouncePopup", "WinStreakAnnouncePopup"},
                     .InfoPopup = {"DragonStreakInfoPopup", "WinStreakInfoPopup"},
                     .EventEndedPopup = {"DragonStreakEventEndedPopup", "WinStreakEventEndedPopup"},
                     .announcementShown = "WinStreakAnnouncementShown",
                     .endShown = "WinStreakEventEndedShown",
                     .EventSuffix = "Dragon"},
           .GameContentField = &StreakSettings::dragonStreak,
           .state = &StreakRecord::dragonStreakEvent,
           .MainPopup = "DragonStreakEventPopup",
           .KeepYourStreakAsset = "KeepYourDragonStreakPopup",
           .LoseProgressEventName = BIAnalyticsEvent::ds_lose_progress,
           .KeepProgressPopupEventName = BIAnalyticsEvent::dragon_streak_keep_progress_popup,
           .KeepProgressPurchaseEventName = BIAnalyticsEvent::dragon_streak_keep_progress_purchase,
           .StreakParameter = "is_dragon_streak",
           .avatar = AvatarRuleKind::DragonStreakRule,
           .loss = {"avatar_dragon", "The cloud dragon would fly off with your {0} wins in a row."},
           .lossOfOneWin = "Your win with the cloud dragon would be lost.",
           .type = FeatureType::DragonStreakFeature}) {}

void BaseStreakFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelEnded, [this](bool isWon) { isWon ? IncreaseProgress() : ResetProgress(); });
    const auto addKeys = [this](Value::Map& properties) { AddGenericWsBiAnalyticsParameters(properties); };
    Listen(gameplay->OnSendPlayEvent, addKeys);
    Listen(gameplay->OnSendEgsEvent, addKeys);
}

void BaseStreakFeature::AddGenericWsBiAnalyticsParameters(Value::Map& properties) const {
    if (!Settings()) return;
    const bool isOn = GetFeature<UserStateFeature>()->HasReached(Settings()->unlockLevel) && !IsComplete();
    properties.emplace_back(_identity.StreakParameter, isOn);
    if (!isOn) return;
    const std::string& suffix = _identity.event.EventSuffix;
    properties.emplace_back("current_streak_id" + suffix, EventState().wins);
    properties.emplace_back(
        "streak_required" + suffix,
        GetRequiredWinsForMilestone(Milestones(), EventState().lastClaimedMilestoneId + 1));
}

const StreakMilestones& BaseStreakFeature::Milestones() const {
    static const StreakMilestones none;
    return Settings() ? Settings()->milestones : none;
}

void BaseStreakFeature::CheckSettings() { CheckSteps(&WinStreakContent::milestones); }

bool BaseStreakFeature::IsUnlocked() const {
    return Settings() && GetFeature<GameContentFeature>()->IsOpen(true, Settings()->unlockLevel);
}

WinStreakEventState& BaseStreakFeature::EventState() const {
    return GetFeature<UserStateFeature>()->Part<StreakRecord>().*_identity.state;
}

bool BaseStreakFeature::IsComplete() const {
    return NextReward(Milestones(), EventState().lastClaimedMilestoneId + 1) >=
           static_cast<int>(Milestones().size());
}

void BaseStreakFeature::BeginCycle() {
    for (const char* key : {WinStreakOldProgress, LAST_WINS, WS_INFO_SHOWN, FIRST_TIME_OPEN}) Forget(key);
    EventState() = {.lastClaimedMilestoneId = -1};
}

Value::Map BaseStreakFeature::DetailsOfReward() const {
    return {{"milestone_id", WaitingMilestone(Milestones(), EventState())}};
}

std::optional<LossWarning> BaseStreakFeature::WarnOfLoss() const {
    if (!HasStreakProgress()) return std::nullopt;
    return LossWarning{.sprite = _identity.loss.sprite,
                       .text = EventState().wins == 1
                                   ? Localized(_identity.lossOfOneWin)
                                   : Localized(_identity.loss.text, {std::to_string(EventState().wins)}),
                       .isWorthAsking = false};
}

/// Every event gives this, but summaries of won levels show a streak in a strip of its own instead.
std::optional<MilestoneProgressData> BaseStreakFeature::TryGetMilestoneProgress() const {
    const int wins = EventState().wins;
    const auto milestone = static_cast<size_t>(GetMilestoneByWinsAmount(Milestones(), wins));
    if (!IsActive() || milestone >= Milestones().size()) return std::nullopt;
    return MilestoneProgressData{.Icon = _identity.loss.sprite,
                                 .Current = wins,
                                 .Target = Milestones()[milestone].winsRequired,
                                 .Update = 1,
                                 .Reward = FromGameContentItem(Milestones()[milestone].reward)};
}

/// Does not save: that happens when a level is won, together with the number of the next one.
void BaseStreakFeature::IncreaseProgress() {
    if (!IsActive()) return;
    const int before = EventState().wins;
    EventState().wins = std::min(before + 1, TotalWinsRequired(Milestones()));
    _wasAtTop = EventState().wins <= before;
}

/// Keeps the lost streak, so that it can be bought back. An older one is forgotten.
void BaseStreakFeature::ResetProgress() {
    if (!HasStreakProgress()) return;
    WinStreakEventState& state = EventState();
    const int lost = state.wins;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        Storage().SetText(WinStreakOldProgress + _identity.event.EventSuffix, ToJson(state));
        state.wins = state.doubleRewardsUsed = 0;
        state.isReset = true;
        Forget(LAST_LOBBY_WINS);
    });
    TrackEvent(_identity.LoseProgressEventName, {{"wins_lost", Value(lost)}});
}

bool BaseStreakFeature::CollectMilestone(const PackageViewV2* from, std::function<void()> onReceived) {
    const int id = IsActive() ? WaitingMilestone(Milestones(), EventState()) : -1;
    if (id < 0) return false;
    TryDepositRewardWithDoubleOption(
        FromGameContentItem(Milestones()[static_cast<size_t>(id)].reward), from,
        [this, id] { CompleteMilestone(id); }, std::move(onReceived));
    OnStateUpdated.Raise();
    return true;
}

void BaseStreakFeature::CompleteMilestone(int id) {
    EventState().lastClaimedMilestoneId = id;
    EventState().isReset = false;
    if (IsComplete()) GrantAvatar();
}

void BaseStreakFeature::GrantAvatar() const {
    GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(_identity.avatar);
}

void BaseStreakFeature::SkipWs() {
    if (!IsOffered()) return;
    GetFeature<UserStateFeature>()->SaveTogether(
        [this] { CompleteMilestone(static_cast<int>(Milestones().size()) - 1); });
}

std::vector<TesterCommand> WinStreakFeature::Commands() {
    const auto both = [this](void (BaseStreakFeature::*change)()) {
        return [this, change](const std::string&) {
            for (BaseStreakFeature* streak : Features()->All<BaseStreakFeature>()) {
                (streak->*change)();
                streak->OnStateUpdated.Raise();
            }
            GetFeature<UserStateFeature>()->SaveUserData();
        };
    };
    return {{"add_ws", "one more win in a row", both(&BaseStreakFeature::IncreaseProgress)},
            {"reset_ws", "the streaks are lost", both(&BaseStreakFeature::ResetProgress)},
            {"skip_ws", "the streaks are complete", both(&BaseStreakFeature::SkipWs)}};
}

/// Lists the rewards that wait in the tower, since that closes with the cycle. A streak whose rewards have
/// all been fetched has no end to tell of.
CycleEnd BaseStreakFeature::HowItEnds() const {
    WinStreakEventState state = EventState();
    std::vector<ItemGameContent> waiting;
    for (int id; (id = WaitingMilestone(Milestones(), state)) >= 0; state.lastClaimedMilestoneId = id)
        waiting.push_back(Milestones()[static_cast<size_t>(id)].reward);
    return {.availableReward = FromGameContentItems(waiting),
            .hasLastReward = !waiting.empty() && NextReward(Milestones(), state.lastClaimedMilestoneId + 1) ==
                                                     std::ssize(Milestones()),
            .isWorthTelling = state.wins > 0 && !IsComplete(),
            .details = DetailsOfReward()};
}

void BaseStreakFeature::OnEndPaid(const CycleEnd& end) {
    if (end.hasLastReward) GrantAvatar();
}

std::optional<WinStreakEventState> BaseStreakFeature::TryGetLostProgress() const {
    const std::string text = Storage().GetText(WinStreakOldProgress + _identity.event.EventSuffix);
    WinStreakEventState lost;
    if (text.empty()) return std::nullopt;
    if (FromSaved(text, lost)) return lost;
    Debugger::LogError("failed to parse a lost streak", text);
    return std::nullopt;
}

void BaseStreakFeature::ForgetLostProgress() {
    Forget(WinStreakOldProgress);
    Storage().Save();
    OnStateUpdated.Raise();
}

int BaseStreakFeature::GetKeepStreakPrice() const {
    const auto lost = TryGetLostProgress();
    return PriceToKeep(Milestones(), lost ? lost->wins : EventState().wins);
}

bool BaseStreakFeature::CanRestoreProgressWithWatchingAd() const {
    if (!(GetFeature<AdsFeature>()->Offers().*_identity.event.offers).continueStreak || !Settings())
        return false;
    const int limit = Settings()->adSettings.maxContinueMilestone;
    const auto lost = TryGetLostProgress();
    return limit == 0 || (lost && lost->wins < limit);
}

bool BaseStreakFeature::TryRestoreProgress() {
    if (!GetService<InventoryService>()->CanWithdraw(Some(ItemType::Coins, GetKeepStreakPrice())))
        return false;
    RestoreProgress(false);
    return true;
}

void BaseStreakFeature::RestoreProgressForAd(Done onComplete) {
    GetFeature<AdsFeature>()->ShowAd("Keep your streak popup", [=, this](const Result& result) {
        if (result.Success()) RestoreProgress(true);
        Report(onComplete, result);
    });
}

/// The old streak comes back in the same save in which its price goes and it stops being for sale. Nobody
/// pays for one whose week has ended meanwhile.
void BaseStreakFeature::RestoreProgress(bool watchAd) {
    const auto lost = TryGetLostProgress();
    if (!lost || !IsActive()) return;
    const int price = GetKeepStreakPrice();
    const Items paid = watchAd ? Items() : Some(ItemType::Coins, price);
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        WinStreakEventState& state = EventState();
        state.lastClaimedMilestoneId = std::max(state.lastClaimedMilestoneId, lost->lastClaimedMilestoneId);
        state.wins = std::max(state.wins, lost->wins);
        state.isReset = false;
        if (!watchAd) GetService<InventoryService>()->Withdraw(paid);
        Forget(WinStreakOldProgress);
    });
    OnStateUpdated.Raise();
    TrackFlow(_identity.KeepProgressPurchaseEventName, CurrencyFlowType::Out, paid,
              {{"watch_ad", Value(watchAd)}, {"keep_streak_price", Value(price)}});
}

bool BaseStreakFeature::HasNews() const {
    return TryGetLostProgress() || WaitingMilestone(Milestones(), EventState()) >= 0;
}

LobbyProgress BaseStreakFeature::GetLobbyProgress() const {
    const int wins = EventState().wins, seen = Remembered(LAST_LOBBY_WINS);
    const auto progress = [this](int count) { return ProgressToReward(Milestones(), EventState(), count); };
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
