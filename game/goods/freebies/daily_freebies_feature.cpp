#include "game/goods/freebies/daily_freebies_feature.h"

#include "engine/base/contains.h"
#include "framework/core/config_resolver.h"
#include "framework/flow/timer_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/freebies/freebies_popup.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void DailyFreebiesFeature::Initialize() {
    Listen(GetFeature<UserStateFeature>()->OnUserStateFetched, [this](UserStateData&) {
        if (!Data().claimedPackIds.empty()) WaitForReset();
    });
}

void DailyFreebiesFeature::Dispose() {
    BaseFeature::Dispose();
    TimerService::StopTimer(std::exchange(_timer, nullptr));
}

FreebiesData& DailyFreebiesFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<FreebiesRecord>().freebiesData;
}

bool DailyFreebiesFeature::IsAvailable() const {
    constexpr int unlockLevel = 10;
    const auto* config = Configs()->GetConfig<DailyFreebiesConfig>();
    return config && GetFeature<GameContentFeature>()->IsOpen(config->IsEnabled, unlockLevel);
}

std::vector<StoredTime> DailyFreebiesFeature::StoredTimes() {
    return {{.name = "freebies", .time = Data().claimTime, .longest = std::chrono::hours(0)}};
}

int64_t DailyFreebiesFeature::GetTimeLeftSeconds() const {
    constexpr int64_t period = 6 * 60 * 60 * 1000;
    return DateTimeUtils::SecondsLeft(Data().claimTime + period);
}

bool DailyFreebiesFeature::HasClaimedFreebie(int id) const {
    const auto& claimed = Data().claimedPackIds;
    return Contains(claimed, id);
}

void DailyFreebiesFeature::ClaimFreebie(int id, const Items& reward) {
    if (HasClaimedFreebie(id)) return;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        if (GetTimeLeftSeconds() <= 0) Data().claimTime = DateTimeUtils::GenerateRelativeTimestamp();
        Data().claimedPackIds.push_back(id);
        GetService<InventoryService>()->Deposit(reward);
    });
    WaitForReset();
    OnFreebieClaimed.Raise();
    OnStateUpdated.Raise();
}

void DailyFreebiesFeature::ResetTimer() {
    Data().claimTime = 0;
    WaitForReset();
}

void DailyFreebiesFeature::WaitForReset() {
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    if (GetTimeLeftSeconds() <= 0) return ResetFreebies();
    _timer = GetService<TimerService>()->StartTimer(
        static_cast<float>(GetTimeLeftSeconds()), [this] { ResetFreebies(); },
        {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
}

void DailyFreebiesFeature::ResetFreebies() {
    Data().claimedPackIds.clear();
    GetFeature<UserStateFeature>()->SaveUserData();
    OnFreebiesReset.Raise();
    OnStateUpdated.Raise();
}

PastimeSign DailyFreebiesFeature::Sign() const {
    return {.isShown = IsAvailable(),
            .text = GetTimeLeftSeconds() > 0 ? "" : "Free",
            .secondsLeft = GetTimeLeftSeconds()};
}

void DailyFreebiesFeature::CheckAndShowPopupIfReady() {
    if (IsAvailable() && GetTimeLeftSeconds() <= 0 && !_popupShown) ShowPopup();
}

void DailyFreebiesFeature::ShowPopup() {
    GetService<PopupService>()
        ->ShowNew<FreebiesPopupController>(PopupDisplayMode::Regular, {.AllowedStates = {StateId::Lobby}})
        .Seen = [this] { _popupShown = true; };
}

}  // namespace vantrel
