#include "game/lobby/screen/top_panel.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/core/enum_names.h"
#include "framework/flow/timer_service.h"
#include "framework/net/internet_connection_service.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/level/outcome/out_of_lives_feature.h"
#include "game/lobby/garden/clover_info_popup.h"

namespace vantrel {

BaseController* TopPanelView::CreateController(BaseController& parent) {
    return &parent.CreateOver<TopPanelController>(*this);
}

void TopPanelView::SetBarOutValue(float value) {
    RectTransform& rect = *Object().Rect();
    constexpr float WayOut = 1.6f;  // in its heights: past the notch of a phone, too
    rect.SetAnchoredPosition({0, rect.Size().y * (value * WayOut + rect.Pivot().y - 1)});
}

void TopPanelView::Slide(bool isIn) {
    constexpr float time = 0.4f;
    Engine().tweens->To(
        this, [isIn] { return isIn ? 1.0f : 0.0f; }, [this](float value) { SetBarOutValue(value); },
        isIn ? 0.0f : 1.0f, time);
}

void TopPanelController::OnViewLoaded() {
    for (const auto& counter : {View()->_lives, View()->_coins, View()->_clovers}) {
        const std::map<std::string, std::string> item{{"item", std::string(EnumName(counter->_kind))}};
        TrackEvent(MarketingAnalyticsEvent::lobby_currency_widget_start, item);
        TrackEvent(MarketingAnalyticsEvent::lobby_currency_widget_completed, item);
    }
    Listen(View()->_cloversButton, [this] {
        GetService<PopupService>()->ShowNew<CloverInfoPopupController>(PopupDisplayMode::Regular);
    });
    auto* lives = GetFeature<LifeItemFeature>();
    Listen(View()->_livesButton, [this, lives] {
        if (!lives->IsEnoughToPlay()) GetFeature<OutOfLivesFeature>()->ShowOutOfLivesPopup({});
    });
    Listen(lives->OnItemUpdate, [this](BaseItemFeature&) { ShowLives(); });
    Listen(lives->OnStartRecurrenceTimer, [this](int) { ShowLives(); });
    Listen(lives->OnInfiniteTimeExpireUpdated, [this] { ShowLives(); });
    Listen(lives->OnLifeReturned, [this, lives] {
        if (View()->IsActive() && !lives->IsInfiniteLives()) PlaySound("sfx_heart");
    });
    ShowLives();
    Listen(GetService<TimerService>()->OnPerSecondUpdateRealtime, [this](float) { ShowGift(); });
    Listen(GetFeature<ShopFeature>()->OnDailyPackClaimed, [this] { ShowGift(); });
    ShowGift();
}

void TopPanelController::ShowGift() {
    View()->_freeSign->SetActive(GetFeature<ShopFeature>()->DailyPackSecondsLeft() <= 0 &&
                                 GetService<InternetConnectionService>()->IsConnected());
}

void TopPanelController::ShowLives() {
    const auto* lives = GetFeature<LifeItemFeature>();
    // Endless lives last a little longer than the counter shows, for a finger that is on its way to a level.
    constexpr int64_t timeUnseen = 2;
    const int64_t infiniteLeft = lives->InfiniteLivesTimeLeft() - timeUnseen;
    const bool isInfinite = infiniteLeft > 0;
    const int64_t secondsLeft = isInfinite ? infiniteLeft : lives->RemainingTime();
    TopPanelView& view = *View();
    view._lives->_amountText->Object().SetActive(!isInfinite);
    view._infiniteSign->SetActive(isInfinite);
    view._livesTimer->Object().SetActive(secondsLeft > 0);
    view.fullTxtObject->SetActive(secondsLeft <= 0);
    if (secondsLeft > 0) view._livesTimer->SetTime(secondsLeft, WhileAlive([this] { ShowLives(); }));
}

}  // namespace vantrel
