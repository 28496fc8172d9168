#include "game/events/streak/keep_your_streak_popup.h"

#include "game/events/streak/base_streak_feature.h"
#include "game/goods/rewards/reward_text.h"
#include "game/goods/shop/shop_feature.h"

namespace vantrel {

KeepYourStreakPopupController::KeepYourStreakPopupController(BaseStreakFeature& feature) : _feature(feature) {
    DefaultAssetName = feature.Identity().KeepYourStreakAsset;
}

void KeepYourStreakPopupController::OnViewLoaded() {
    KeepYourStreakPopupView& view = *View();
    const auto lost = _feature.TryGetLostProgress();
    const int lostWins = lost ? lost->wins : 0;
    view._lostWins->SetText(std::to_string(lostWins));
    view._keepStreakPrice->SetText(PriceText(_feature.GetKeepStreakPrice()));
    const bool isForAdToo = _feature.CanRestoreProgressWithWatchingAd();
    SceneObject &buy = view._claimBtn->Object(), &watch = view._watchAdButton->Object();
    watch.SetActive(isForAdToo);
    // One button alone takes the room of both.
    if (!isForAdToo) buy.SetLocalPosition((buy.LocalPosition() + watch.LocalPosition()) * 0.5f);
    Listen(view._claimBtn, [this] {
        if (_feature.TryRestoreProgress()) return View()->Close();
        GetFeature<ShopFeature>()->OfferCoins(View()->_claimBtn->Object());
    });
    Listen(view._watchAdButton, [this] {
        _feature.RestoreProgressForAd(WhileAlive([this](const Result& result) {
            if (result.Success()) View()->Close();
        }));
    });
    TrackEvent(_feature.Identity().KeepProgressPopupEventName,
               {{"current_streak", Value(_feature.EventState().wins)}, {"last_max_streak", Value(lostWins)}});
}

}  // namespace vantrel
