#include "game/goods/freebies/infinite_lives_offer.h"

#include "framework/core/config_resolver.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/freebies/freebies_records.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void InfiniteLivesOffer::CheckAndShowPopup() {
    constexpr int fewLives = 2;
    constexpr int64_t day = 24 * 60 * 60 * 1000;
    const auto* config = Configs()->GetConfig<InfiniteLivesItemConfig>();
    auto* user = GetFeature<UserStateFeature>();
    const int64_t now = DateTimeUtils::GenerateRelativeTimestamp(),
                  nextTime = user->Part<FreebiesRecord>().infiniteLivesPopupRetentionLossTime;
    const auto* lives = GetFeature<LifeItemFeature>();
    if (_popupShown || !config || !config->IsEnabled || !user->HasReached(config->unlockAtLevel) ||
        now < nextTime || lives->GetAmount() > fewLives || lives->IsInfiniteLives() ||
        !GetFeature<AdsFeature>()->Offers().active)
        return;
    auto& popup = GetService<PopupService>()->ShowNew<InfiniteLivesAdPopupController>(
        PopupDisplayMode::Regular,
        {.AllowedStates = {StateId::Lobby}, .AllowedClosingByHotkey = false, .CloseOnBlockerClick = false});
    popup.Seen = [this, user, tomorrow = (now / day + 1) * day] {
        _popupShown = true;
        user->Part<FreebiesRecord>().infiniteLivesPopupRetentionLossTime = tomorrow;
        user->SaveUserData();
    };
}

std::vector<StoredTime> InfiniteLivesOffer::StoredTimes() {
    return {
        {.name = "infinite_lives_offer",
         .time = GetFeature<UserStateFeature>()->Part<FreebiesRecord>().infiniteLivesPopupRetentionLossTime,
         .longest = std::chrono::hours(24),
         .kind = StoredTime::Kind::Midnight}};
}

void InfiniteLivesAdPopupController::OnViewLoaded() {
    View()->_text->SetText("30 " + Localized("Min"));
    View()->_packageView->Deal(View()->_items);
    Listen(View()->watchAdBtn, [this] { Watch(); });
}

/// What was watched for is the player's, with or without this popup.
void InfiniteLivesAdPopupController::Watch() {
    View()->watchAdBtn->SetInteractable(false);
    const auto close = WhileAlive([this] { View()->Close(); });
    const auto arrive = WhileAlive([this, close] {
        View()->watchAdBtn->Object().SetActive(false);
        CollectReward(View()->_items, *View()->_packageView, {}, close);
    });
    GetFeature<AdsFeature>()->ShowAd(
        "Infinite Lives Popup", [inventory = GetService<InventoryService>(), reward = View()->_items, close,
                                 arrive](const Result& result) {
            if (result.Failed()) return close();
            inventory->Deposit(reward);
            arrive();
        });
}

}  // namespace vantrel
