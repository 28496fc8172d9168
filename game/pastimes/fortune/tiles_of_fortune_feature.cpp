#include "game/pastimes/fortune/tiles_of_fortune_feature.h"

#include <algorithm>

#include "framework/core/config_resolver.h"
#include "framework/core/enum_names.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/notices/info_popup.h"
#include "game/goods/notices/notice_popup.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/states/state_ids.h"
#include "game/pastimes/fortune/tiles_of_fortune_popup.h"
#include "game/people/friends/invite_friends_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char Prize[] = "tiles_of_fortune";

}  // namespace

void TilesOfFortuneFeature::Initialize() {
    _config = Configs()->GetConfigOrUsual<TilesOfFortuneConfig>();
    Listen(GetFeature<InviteFriendsFeature>()->OnInvited, [this](bool) {
        Record().invited = true;
        Save();
    });
    Listen(GetFeature<InviteFriendsFeature>()->OnNewInvitee, [this] { HandleNewInvitee(); });
}

const TilesOfFortuneGameContent* TilesOfFortuneFeature::Content() const {
    return GetFeature<GameContentFeature>()->Settings(&TilesOfFortuneSettings::tilesOfFortune);
}

bool TilesOfFortuneFeature::IsAvailable() const {
    const auto* content = GetFeature<GameContentFeature>();
    if (Content()) return content->IsOpen(Content());
    const bool isTime = _config.TryGetActiveTimeRange(DateTimeUtils::GetUtcNow()) != nullptr;
    return content->IsOpen(_config.IsEnabled && isTime, _config.UnlockLevel);
}

TilesOfFortuneData& TilesOfFortuneFeature::Record() {
    return GetFeature<UserStateFeature>()->Part<TilesOfFortuneRecord>().tilesOfFortuneData;
}

const TilesOfFortuneData& TilesOfFortuneFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<TilesOfFortuneRecord>().tilesOfFortuneData;
}

void TilesOfFortuneFeature::Save() {
    GetFeature<UserStateFeature>()->SaveUserData();
    OnStateUpdated.Raise();
}

Items TilesOfFortuneFeature::GetRewardForType(TilesOfFortuneRewardType type) const {
    const auto set = std::ranges::find(_config.TileSets, type, &TilesOfFortuneTileSet::Type);
    const Items own = set == _config.TileSets.end() ? Items() : set->Reward;
    const TilesOfFortuneGameContent* content = Content();
    if (!content) return own;
    const ItemGameContent& prize = type == TilesOfFortuneRewardType::Big      ? content->bigPrize
                                   : type == TilesOfFortuneRewardType::Medium ? content->mediumPrize
                                                                              : content->smallPrize;
    return KnownOr({prize}, own);
}

int64_t TilesOfFortuneFeature::GetCooldownExpiresAtTime() const {
    return DateTimeUtils::SecondsLeft(Data().cooldownAt);
}

TilesOfFortuneState TilesOfFortuneFeature::GetState() const {
    return GetCooldownExpiresAtTime() > 0 ? TilesOfFortuneState::Completed : TilesOfFortuneState::New;
}

PastimeSign TilesOfFortuneFeature::Sign() const {
    if (!IsAvailable()) return {};
    const int64_t rest = GetCooldownExpiresAtTime();
    const bool hasGame = Data().inviteAcceptedFreeGame;  // a friend has come
    const char* offer = hasGame ? "Free" : "Invite";
    return {.isShown = true, .text = rest > 0 ? "" : offer, .secondsLeft = rest, .count = hasGame ? 1 : 0};
}

void TilesOfFortuneFeature::Dispose() {
    BaseFeature::Dispose();
    TimerService::StopTimer(std::exchange(_windowTimer, nullptr));
}

void TilesOfFortuneFeature::CheckEventSchedule() {
    ClaimPrize();
    auto* timers = GetService<TimerService>();
    _cycle.Follow(&TilesOfFortuneSettings::tilesOfFortune, *GetFeature<GameContentFeature>(), *timers,
                  [this] { OnStateUpdated.Raise(); });
    const UtcTime now = DateTimeUtils::GetUtcNow();
    if (const TimeRange* window = _config.TryGetActiveTimeRange(now)) {
        const int64_t end = ToUnixMs(window->ExpiresAt(now));
        if (ContentCycle::HasNextBegun(Record().expiresAt, end)) RestartEvent();
        TimerService::StopTimer(_windowTimer);
        _windowTimer = timers->StartTimer(static_cast<float>(DateTimeUtils::SecondsLeft(end) + 1),
                                          [this] { CheckEventSchedule(); },
                                          {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
    }
    OnStateUpdated.Raise();
}

/// A game that a friend has brought stays.
void TilesOfFortuneFeature::RestartEvent() {
    Record() = {.expiresAt = Data().expiresAt, .inviteAcceptedFreeGame = Data().inviteAcceptedFreeGame};
    Save();
}

void TilesOfFortuneFeature::HandleNewInvitee() {
    if (!IsAvailable() || GetState() != TilesOfFortuneState::New) return;
    // A game that is dealt already counts as played.
    if (Data().inviteAcceptedFreeGame) GetFeature<HeldPriceFeature>()->UseUp();
    if (Data().inviteAcceptedFreeGame) return;
    Record().inviteAcceptedFreeGame = true;
    Record().announced = false;
    Save();
    const auto* states = Services()->Find<ClientFSM>();
    const FSMState* state = states ? states->CurrentState() : nullptr;
    if (state && !state->Is(StateId::Login)) ShowPopup();
}

void TilesOfFortuneFeature::ClaimFreeGame() {
    Record().inviteAcceptedFreeGame = Record().invited = false;
    Save();
}

void TilesOfFortuneFeature::SetCompleted(TilesOfFortuneRewardType type, const Items& prize) {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        const int minutes = Content() ? Content()->cooldownInMin : _config.CooldownMinutes;
        Record().cooldownAt = DateTimeUtils::GenerateRelativeTimestamp(int64_t{minutes} * 60);
        user->AddPendingGrant(Prize, prize);
    });
    OnStateUpdated.Raise();
    TrackFlow(BIAnalyticsEvent::tiles_of_fortune_egs, CurrencyFlowType::In, prize,
              {{"reward_type", std::string(EnumName(type))}});
}

void TilesOfFortuneFeature::ClaimPrize() { GetService<InventoryService>()->DepositPendingGrants(Prize); }

bool TilesOfFortuneFeature::WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const {
    return GetFeature<GameContentFeature>()->WillBeUnlocked(&TilesOfFortuneSettings::tilesOfFortune,
                                                            levelsLeft, unlockThreshold);
}

void TilesOfFortuneFeature::CheckAndShowAnnouncePopup() {
    if (!IsAvailable() || Data().announced || GetState() != TilesOfFortuneState::New) return;
    if (Data().inviteAcceptedFreeGame) return ShowPopup();
    ShowNotice(*Services(), {.view = "TilesOfFortuneAnnouncePopup",
                             .onAccepted = [this] { ShowPopup(); },
                             .onSeen = [this] { SetSeen(); }});
}

void TilesOfFortuneFeature::SetSeen() {
    if (!std::exchange(Record().announced, true)) Save();
}

void TilesOfFortuneFeature::ShowPopup(PopupDisplayMode mode) {
    GetService<PopupService>()->ShowNew<TilesOfFortunePopupController>(mode,
                                                                       {.AllowedStates = {StateId::Lobby}});
}

void TilesOfFortuneFeature::ShowInfoPopup() {
    GetService<PopupService>()->ShowNew<EventInfoPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                                  "TilesOfFortuneInfoPopup");
}

void TilesOfFortuneFeature::CheckAndShowFirstTimeInfo() {
    if (std::exchange(Record().infoShown, true)) return;
    Save();
    ShowInfoPopup();
}

std::vector<StoredTime> TilesOfFortuneFeature::StoredTimes() {
    return {{.name = "tiles_of_fortune", .time = Record().cooldownAt}};
}

std::vector<TesterCommand> TilesOfFortuneFeature::Commands() {
    return {{"tof_invite", "a friend has taken up an invitation",
             [this](const std::string&) { HandleNewInvitee(); }},
            {"reset_tof", "the tiles of fortune begin anew, rested",
             [this](const std::string&) { RestartEvent(); }}};
}

}  // namespace vantrel
