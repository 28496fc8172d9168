#include "game/pastimes/fortune/tiles_of_fortune_feature.h"

#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/core/enum_names.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/notices/info_popup.h"
#include "game/goods/notices/notice_popup.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/pastimes/fortune/tiles_of_fortune_popup.h"
#include "game/people/friends/invite_friends_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void TilesOfFortuneFeature::Initialize() {
    if (const auto* config = Configs()->GetConfig<TilesOfFortuneConfig>()) _config = *config;
    Listen(GetFeature<InviteFriendsFeature>()->OnInvited, [this] {
        Record().invited = true;
        Save();
    });
    Listen(GetFeature<InviteFriendsFeature>()->OnNewInvitee, [this] { HandleNewInvitee(); });
}

void TilesOfFortuneFeature::Dispose() {
    BaseFeature::Dispose();
    _cycle.Stop();
}

const TilesOfFortuneGameContent* TilesOfFortuneFeature::Content() const {
    const auto& content =
        GetFeature<GameContentFeature>()->Content(&TilesOfFortuneSettings::tilesOfFortune).data;
    return content ? &*content : nullptr;
}

bool TilesOfFortuneFeature::IsAvailable() const {
    return GetFeature<GameContentFeature>()->IsOpen(Content());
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
    const TilesOfFortuneGameContent* content = Content();
    if (!content) return {};
    return FromGameContentItem(type == TilesOfFortuneRewardType::Big      ? content->bigPrize
                               : type == TilesOfFortuneRewardType::Medium ? content->mediumPrize
                                                                          : content->smallPrize);
}

int64_t TilesOfFortuneFeature::GetCooldownExpiresAtTime() const {
    return DateTimeUtils::SecondsLeft(Data().cooldownAt);
}

TilesOfFortuneState TilesOfFortuneFeature::GetState() const {
    return GetCooldownExpiresAtTime() > 0 ? TilesOfFortuneState::Completed : TilesOfFortuneState::New;
}

PastimeSign TilesOfFortuneFeature::Sign() const {
    if (!IsAvailable()) return {};
    return {.isShown = true, .text = "Free", .secondsLeft = GetCooldownExpiresAtTime()};
}

void TilesOfFortuneFeature::CheckEventSchedule() {
    auto* content = GetFeature<GameContentFeature>();
    const auto end = content->Content(&TilesOfFortuneSettings::tilesOfFortune).nextUpdateAt;
    if (IsAvailable() && end && Data().expiresAt != *end) RestartEvent();
    _cycle.Follow(&TilesOfFortuneSettings::tilesOfFortune, *content, *GetService<TimerService>(),
                  [this] { CheckEventSchedule(); });
    OnStateUpdated.Raise();
}

/// A game that a friend has brought stays.
void TilesOfFortuneFeature::RestartEvent() {
    Record() = {
        .expiresAt =
            *GetFeature<GameContentFeature>()->Content(&TilesOfFortuneSettings::tilesOfFortune).nextUpdateAt,
        .inviteAcceptedFreeGame = Data().inviteAcceptedFreeGame};
    Save();
}

void TilesOfFortuneFeature::HandleNewInvitee() {
    if (GetState() != TilesOfFortuneState::New || Data().inviteAcceptedFreeGame) return;
    Record().inviteAcceptedFreeGame = true;
    Save();
    if (IsAvailable() && Data().announced) ShowPopup();  // otherwise the announcement leads there
}

void TilesOfFortuneFeature::ClaimFreeGame() {
    Record().inviteAcceptedFreeGame = Record().invited = false;
    Save();
}

void TilesOfFortuneFeature::SetCompleted(TilesOfFortuneRewardType type) {
    const Items prize = GetRewardForType(type);
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        const int minutes = Content() ? Content()->cooldownInMin : 0;
        Record().cooldownAt = DateTimeUtils::GenerateRelativeTimestamp(int64_t{minutes} * 60);
        Record().invited = false;
        GetService<InventoryService>()->Deposit(prize);
    });
    OnStateUpdated.Raise();
    if (auto* analytics = Services()->Find<IBIAnalyticsService>()) {
        analytics->EmitFlow(BIAnalyticsEvent::tiles_of_fortune_egs, CurrencyFlowType::In, prize,
                            {{"reward_type", std::string(EnumName(type))}});
    }
}

void TilesOfFortuneFeature::CheckAndShowAnnouncePopup() {
    if (!IsAvailable() || Data().announced) return;
    ShowNotice(*Services(), {.view = "TilesOfFortuneAnnouncePopup",
                             .onAccepted = [this] { ShowPopup(); },
                             .onClosed =
                                 [this] {
                                     Record().announced = true;
                                     Save();
                                 }});
}

void TilesOfFortuneFeature::ShowPopup(PopupDisplayMode mode) {
    auto options = std::make_shared<PopupOptions>();
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;  // that would lose a game
    options->AllowOnState(StateId::Lobby);
    GetService<PopupService>()->Show(GetService<ControllerFactory>()->Create<TilesOfFortunePopupController>(),
                                     mode, {}, options);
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

std::vector<TesterCommand> TilesOfFortuneFeature::Commands() {
    return {{"tof_invite", "a friend has taken up an invitation",
             [this](const std::string&) { HandleNewInvitee(); }}};
}

}  // namespace vantrel
