#include "game/pastimes/zen/zen_zone_feature.h"

#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/flow/mono_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/leftover_rewards.h"
#include "game/goods/notices/notice_popup.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_assets.h"
#include "game/pastimes/zen/zen_zone_popups.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char WinReward[] = "zen_zone_reward";

}  // namespace

void ZenZoneFeature::Initialize() {
    _config = Configs()->GetConfigOrUsual<ZenZoneConfig>();
    GetFeature<GameplayFeature>()->SetMode(GameType::ZenZone, this);
    Keep(PayLeftoverRewards(*GetFeature<UserStateFeature>(), *GetService<MonoService>(),
                            [this] { DepositWinReward(); }));
}

const ZenZoneGameContent* ZenZoneFeature::Content() const {
    return GetFeature<GameContentFeature>()->Settings(&ZenZoneSettings::zenZone);
}

ZenZoneData& ZenZoneFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<ZenZoneRecord>().zenZoneData;
}

bool ZenZoneFeature::IsUnlocked() const {
    const ZenZoneGameContent* content = Content();
    return GetFeature<GameContentFeature>()->IsOpen(_config.IsEnabled && (!content || content->active),
                                                    content ? content->unlockLevel : _config.UnlockLevel);
}

bool ZenZoneFeature::IsAvailable() const {
    const auto* content = GetFeature<GameContentFeature>();
    const bool isForcedOpen = content->IsOpen(false, 0);  // by testers
    const bool hasCycle = content->GameContent(&ZenZoneSettings::zenZone).nextUpdateAt.has_value() &&
                          DateTimeUtils::SecondsLeft(Data().expiresAt) > 0;
    return isForcedOpen || (hasCycle && IsUnlocked());
}

Items ZenZoneFeature::Reward() const {
    return Content() ? KnownOr(Content()->reward, _config.Reward) : _config.Reward;
}
bool ZenZoneFeature::IsShared(const std::string& board) const {
    return Data().shared && board == GetCurrentLevelName();
}
Items ZenZoneFeature::ShareReward(const std::string& board) const {
    if (IsShared(board)) return {};
    return Content() ? KnownOr(Content()->shareReward, _config.ShareReward) : _config.ShareReward;
}
Items ZenZoneFeature::AnnounceReward() const {
    return Content() ? KnownOr(Content()->announceReward, _config.AnnounceReward) : _config.AnnounceReward;
}

ZenZoneState ZenZoneFeature::GetState() const {
    if (Data().completed) return ZenZoneState::Completed;
    return Data().playedInCurrentEvent ? ZenZoneState::Active : ZenZoneState::New;
}

PastimeSign ZenZoneFeature::Sign() const {
    if (!IsAvailable()) return {};
    if (GetState() == ZenZoneState::New) return {.isShown = true, .text = "New"};
    return {.isShown = true,
            .secondsLeft = std::max<int64_t>(DateTimeUtils::SecondsLeft(Data().expiresAt), 0),
            .isDone = GetState() == ZenZoneState::Completed};
}

void ZenZoneFeature::CheckEventSchedule() {
    auto* content = GetFeature<GameContentFeature>();
    const auto end = content->GameContent(&ZenZoneSettings::zenZone).nextUpdateAt;
    if (end && IsUnlocked() && ContentCycle::HasNextBegun(Data().expiresAt, *end)) RestartEvent();
    _cycle.Follow(
        &ZenZoneSettings::zenZone, *content, *GetService<TimerService>(), [this] { CheckEventSchedule(); },
        [this] { OnStateUpdated.Raise(); });
    OnStateUpdated.Raise();
}

void ZenZoneFeature::RestartEvent() {
    const int boards = std::max(static_cast<int>(_config.LevelAssets.size()), 1);
    Data() = {.expiresAt = Data().expiresAt, .currentLevelIndex = (Data().currentLevelIndex + 1) % boards};
    GetFeature<UserStateFeature>()->SaveUserData();
}

void ZenZoneFeature::CheckAndShowPopups() {
    if (!IsAvailable() || Data().announced || Data().playedInCurrentEvent) return;
    ShowNotice(*Services(), {.view = "ZenZoneAnnouncePopup",
                             .reward = AnnounceReward(),
                             .pay = [this] { ClaimAnnounceReward(); },
                             .onAccepted = [this] { OnLobbyIconClick(); },
                             .onSeen =
                                 [this] {
                                     Data().announced = true;
                                     GetFeature<UserStateFeature>()->SaveUserData();
                                 }});
}

void ZenZoneFeature::ClaimAnnounceReward() {
    if (Data().announced) return;
    GetFeature<UserStateFeature>()->SaveTogether([this] {
        Data().announced = true;
        GetService<InventoryService>()->Deposit(AnnounceReward());
    });
}

void ZenZoneFeature::OnLobbyIconClick() {
    if (!IsAvailable()) return;  // it has ended since the button was shown
    if (Data().completed) return ShowSharePopup(StateId::Lobby, GetCurrentLevelName(), {});
    TrackEvent(BIAnalyticsEvent::play_zen_zone, EventCategory::intent,
               {{"level_name", GetCurrentLevelName()}});
    GetFeature<GameplayFeature>()->GoToGameplay(GameType::ZenZone);
}

std::string ZenZoneFeature::GetCurrentLevelName() const {
    const std::vector<std::string>& boards = _config.LevelAssets;
    return boards.empty() ? "" : boards[static_cast<size_t>(Data().currentLevelIndex) % boards.size()];
}

void ZenZoneFeature::LoadLevel(LevelLoaded onLoaded) {
    _playedLevel = GetCurrentLevelName();
    LoadLevelAsset(*GetService<AssetBundlesService>(), _playedLevel, std::move(onLoaded));
}

void ZenZoneFeature::OnStarted() {
    _startTime = DateTimeUtils::GenerateRelativeTimestamp();
    TrackEvent(BIAnalyticsEvent::play_zen_zone, {{"level_name", _playedLevel}});
}

/// Explains the cycle's board until somebody has read that to the end.
void ZenZoneFeature::Introduce(std::function<void()> onRead) {
    if (!IsOfThisCycle() || Data().playedInCurrentEvent) return onRead();
    ShowInfoPopup([this, onRead = std::move(onRead)] {
        Data().playedInCurrentEvent = IsOfThisCycle();  // the next one may have begun meanwhile
        GetFeature<UserStateFeature>()->SaveUserData();
        onRead();
    });
}

void ZenZoneFeature::ShowInfoPopup(std::function<void()> onClosed) {
    auto popup = GetService<ControllerFactory>()->Create<ZenZoneInfoPopupController>();
    popup->Closed = std::move(onClosed);
    GetService<PopupService>()->Show(std::move(popup));
}

std::vector<TesterCommand> ZenZoneFeature::Commands() {
    return {{"reset_zen", "the zen zone begins anew, with its next board", [this](const std::string&) {
                 RestartEvent();
                 OnStateUpdated.Raise();
             }}};
}

void ZenZoneFeature::TellEnd(bool isWon, const Items& reward) const {
    TrackFlow(BIAnalyticsEvent::zen_zone_egs, CurrencyFlowType::In, reward,
              {{"success", isWon},
               {"total_time", (DateTimeUtils::GenerateRelativeTimestamp() - _startTime) / 1000},
               {"level_name", _playedLevel}});
}

/// The mark, the reward that is now due and the life that the try has cost are one change of the record.
/// Whoever finishes a board of the last cycle still has that of the new one before them.
std::function<void()> ZenZoneFeature::OnWon() {
    const bool isFirst = !IsOfThisCycle() || !Data().completed;
    const Items reward = isFirst ? Reward() : Items();
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        Data().completed = Data().completed || IsOfThisCycle();
        // The life comes back even when the try has cost none.
        GetService<InventoryService>()->Deposit(Some(ItemType::Lives));
        if (!isFirst) return;
        user->AddPendingGrant(WinReward, reward);
        GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(AvatarRuleKind::ZenZoneRule);
    });
    TellEnd(true, reward);
    return [this, reward] {
        ShowNotice(*Services(), {.view = "ZenZoneRewardPopup",
                                 .state = StateId::Gameplay,
                                 .reward = reward,
                                 .pay = [this] { DepositWinReward(); },
                                 .onClosed =
                                     [this] {
                                         ShowSharePopup(StateId::Gameplay, _playedLevel, [this] {
                                             GetFeature<GameOverFeature>()->GoHomeScreen();
                                         });
                                     },
                                 .isDismissible = false});
    };
}

void ZenZoneFeature::DepositWinReward() { GetService<InventoryService>()->DepositPendingGrants(WinReward); }

void ZenZoneFeature::ShowSharePopup(StateId state, const std::string& board, std::function<void()> onClosed) {
    const Items reward = ShareReward(board);
    ShowNotice(*Services(), {.view = "ZenZoneSharePopup",
                             .state = state,
                             .reward = reward,
                             .pay = [this, board, reward] { Share(board, reward); },
                             .answer = "Copied",
                             .onClosed = std::move(onClosed)});
}

/// Puts the board into the clipboard, from where it can go to anybody. The next cycle may have begun since
/// the board was won.
void ZenZoneFeature::Share(const std::string& board, const Items& reward) {
    if (auto* device = GetService<ControllerFactory>()->GetScene().Engine().device) {
        device->SetClipboard(
            Localized("I've conquered the Zen Zone challenge in Vantrel. Think you can do better? Prove it!") +
            " 🔥🀄\n" + _config._shareLink);
    }
    const bool isFirst = !IsShared(board);
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        Data().shared = Data().shared || board == GetCurrentLevelName();
        GetService<InventoryService>()->Deposit(reward);
    });
    TrackFlow(BIAnalyticsEvent::zen_zone_share, CurrencyFlowType::In, reward,
              {{"share_result", "Unknown"}, {"share_target", "clipboard"}, {"first_share", isFirst}});
}

void ZenZoneFeature::OnStopped(size_t, StoppedBy) { GetFeature<GameplayFeature>()->OnPlayStopped.Raise(); }

}  // namespace vantrel
