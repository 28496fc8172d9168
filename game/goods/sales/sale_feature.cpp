/*
 * Decides when a sale runs, keeps its end and purchase count in the player's saved data, and opens
 * its popup. CheckEventSchedule drives it: FindWindow says whether the sale may run, RestartEvent
 * writes a new record if one is due, and a timer calls the check again at the end. IsAvailable
 * relies on the `_window` left by the last check. Purchases arrive through the shop's event, which
 * Initialize listens to.
 */
#include "game/goods/sales/sale_feature.h"

#include <algorithm>

#include "framework/flow/timer_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/sales/sale_popup.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"

namespace vantrel {

std::vector<BaseSaleFeature*> AllSales(const FeatureResolver& features) {
    std::vector<BaseSaleFeature*> sales = features.All<BaseSaleFeature>();
    // Stable, so sales with the same turn, such as the starter's and the blossom one, keep the
    // order in which the resolver gives them.
    std::ranges::stable_sort(sales, [](const auto* a, const auto* b) { return a->Turn() < b->Turn(); });
    return sales;
}

void BaseSaleFeature::Initialize() {
    if (!Config()) return;
    GetFeature<MailboxFeature>()->ShowWithPurchase(Config()->ProductId, Config()->ExtraItem);
    // What was paid for counts when the player gets it, in the same save.
    Listen(GetFeature<ShopFeature>()->OnPurchaseClaimed, [this](const std::string& productId) {
        // The shop reports every claimed product here, so others have to be filtered out.
        if (productId == Config()->ProductId) SetPurchased();
    });
}

void BaseSaleFeature::Dispose() {
    BaseFeature::Dispose();
    TimerService::StopTimer(std::exchange(_timer, nullptr));
}

int BaseSaleFeature::PurchasesLeft() const {
    return Config() ? Config()->PurchaseLimit - Data().purchaseCount : 0;
}

std::optional<int64_t> BaseSaleFeature::GetExpiresAtTime() const {
    if (_window && _window->isAllWeek) return {};
    return DateTimeUtils::SecondsLeft(Data().expiresAt);
}

std::optional<BaseSaleFeature::Window> BaseSaleFeature::FindWindow() const {
    const BaseSaleConfig* config = Config();
    const int level = GetFeature<UserStateFeature>()->UserStateData()->currentLevel;
    if (!config || !config->IsEnabled || PurchasesLeft() <= 0 || !config->ActiveLevelRange.Contains(level))
        return {};
    // Or the time of an offer that comes once would run while there is nothing to buy.
    if (!GetFeature<ShopFeature>()->TryGetProduct(config->ProductId)) return {};
    const UtcTime now = DateTimeUtils::GetUtcNow();
    for (const TimeRangeDayMonth& range : config->ExactTimes) {
        if (range.IsActive(now)) return Window{range.ExpiresAt(now)};
    }
    for (const TimeRange& range : config->ActiveTimeRanges) {
        if (range.IsActive(now)) return Window{range.ExpiresAt(now), range.IsAllWeek()};
    }
    return {};
}

void BaseSaleFeature::CheckEventSchedule() {
    // The field is emptied as its timer is stopped, so repeated checks never leave two timers
    // running.
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    _window = FindWindow();
    if (_window) {
        // With a duration, an end of 0 means the sale has never begun. Without one, a stored end
        // that differs from this window's means that a new window has opened.
        const bool isNew = Config()->DurationInMinutes > 0 ? Data().expiresAt == 0
                                                           : Data().expiresAt != ToUnixMs(_window->end);
        if (isNew) RestartEvent(*_window);
        // The earlier end wins: a sale of 60 minutes that begins 20 minutes before its window
        // closes lasts 20.
        const int64_t secondsLeft =
            DateTimeUtils::SecondsLeft(std::min(Data().expiresAt, ToUnixMs(_window->end)));
        if (secondsLeft > 1) {
            _timer = GetService<TimerService>()->StartTimer(
                static_cast<float>(secondsLeft), [this] { CheckEventSchedule(); },
                {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
        } else {
            // A sale that comes once and has run out gets here on each check while its window is
            // open: its old end is stored, so it is not new.
            _window.reset();
        }
    }
    // Raised after every check, even if nothing has changed, so listeners must cope with repeats.
    OnStateUpdated.Raise();
}

void BaseSaleFeature::RestartEvent(const Window& window) {
    SaleData& data = Data();
    // Only a sale with a duration sets `activated`, which keeps it from starting twice until Reset
    // clears the record.
    if (data.activated) return;
    const int minutes = Config()->DurationInMinutes;
    // Replaces the whole record, so purchases from an earlier window no longer count. Who had
    // reached the limit does not get here, as FindWindow returns nothing for them.
    data = {.expiresAt = minutes > 0 ? DateTimeUtils::GenerateRelativeTimestamp(int64_t{60} * minutes)
                                     : ToUnixMs(window.end),
            .activated = minutes > 0};
    GetFeature<UserStateFeature>()->SaveUserData();
}

/// Those without a duration end with their window.
std::vector<StoredTime> BaseSaleFeature::StoredTimes() {
    if (!Config() || Config()->DurationInMinutes <= 0) return {};
    // `longest` is rounded up to whole hours: 90 minutes become 2 hours.
    return {
        {.name = Config()->ProductId,
         .time = Data().expiresAt,
         .longest = std::chrono::ceil<std::chrono::hours>(std::chrono::minutes(Config()->DurationInMinutes)),
         .kind = StoredTime::Kind::Offer}};
}

void BaseSaleFeature::Reset() {
    // Cleared before the check, which then sees no end and no purchases, and begins the sale at
    // once if a window is open.
    Data() = {};
    CheckEventSchedule();
}

void BaseSaleFeature::SetPurchased() {
    // Listeners run before the count goes up, so PurchasesLeft still gives them the old number.
    OnPurchased.Raise(*Config());
    ++Data().purchaseCount;
    GetFeature<UserStateFeature>()->SaveUserData();
    OnStateUpdated.Raise();
}

void BaseSaleFeature::CheckAndShowPopup() {
    if (!_shown && IsAvailable()) ShowSalePopup();
}

void BaseSaleFeature::ShowSalePopup() {
    // `_shown` is set when the popup is seen, not when it is asked for, so one that never appeared
    // is offered again. It does not hold back a direct call of this method.
    GetService<PopupService>()
        ->ShowNew<SalePopupController>(PopupDisplayMode::Regular, {.AllowedStates = {StateId::Lobby}}, *this)
        .Seen = [this] { _shown = true; };
}

}  // namespace vantrel
