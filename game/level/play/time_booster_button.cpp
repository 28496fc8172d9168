#include "game/level/play/time_booster_button.h"

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "framework/overlays/tooltip_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/reward_text.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

BaseController* TimeBoosterButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<TimeBoosterButtonController>(*this);
}

void TimeBoosterButtonController::OnViewLoaded() {
    View()->_priceText->SetText(PriceText(View()->_price));
    View()->_secondsText->Translate("+{0} s",
                                    std::vector<std::string>{std::to_string(View()->_secondsToAdd)});
    Listen(View()->_button, [this] { OnBoosterClick(); });
}

void TimeBoosterButtonController::OnBoosterClick() {
    constexpr float tooltipTime = 4;
    const auto* level = GetFeature<GameplayFeature>()->Controller();
    // It runs while the next board slides in, too, and has ended when the last tiles are still on their way.
    if (!level || !level->View()->_levelTimer->IsRunning()) return;
    const double now = View()->Engine().clock->Time();
    if (now < _debounceUntil) return;  // nobody means to pay twice
    const int seconds = View()->_secondsToAdd, coins = View()->_price;
    const Items price = Some(ItemType::Coins, coins);
    auto* inventory = GetService<InventoryService>();
    if (!inventory->CanWithdraw(price)) {
        GetService<TooltipService>()->ShowTooltip({.Message = Localized("No enough coins"),
                                                   .ItemToAttach = View()->Object(),
                                                   .CloseFlag = TooltipCloseFlag::ClickOrDelay,
                                                   .CloseDelay = tooltipTime});
        return;
    }
    TrackEvent(MarketingAnalyticsEvent::paid_extra_time, {{"paid_extra_time", "timed_booster"},
                                                          {"powerup_price", std::to_string(coins)},
                                                          {"time_added", std::to_string(seconds)}});
    TrackFlow(BIAnalyticsEvent::paid_extra_time, CurrencyFlowType::Out, price,
              {{"paid_extra_time", "timed_booster"}, {"powerup_price", coins}, {"time_added", seconds}});
    _debounceUntil = now + double{Input::DebounceTime};
    inventory->Withdraw(price);
    OnClick.Raise(seconds);
}

}  // namespace vantrel
