#include "game/goods/wing.h"

#include "engine/runtime/runtime.h"
#include "framework/client/parts.h"
#include "framework/platform/device_service.h"
#include "framework/store/facebook_webhook_iap_provider.h"
#include "framework/store/iap_service.h"
#include "game/goods/shop/gift_packs.h"
#include "game/goods/shop/no_ads_lobby_button.h"
#include "game/goods/shop/offer_popup.h"
#include "game/goods/shop/play_money_store.h"
#include "game/goods/shop/shop_feature.h"
#include "game/goods/shop/shop_popup.h"
#include "game/goods/shop/shop_view.h"
#include "game/goods/shop/try_button_view.h"

namespace vantrel {

void OpenShop(Parts& parts) {
    parts.AddService<IPurchaser>(6, [](Runtime& runtime, const ServiceResolver& services) {
        const auto* device = services.Find<DeviceService>();
        const bool isOnFriendsSite = device && device->GetPlatformType() == PlatformAppType::Facebook;
        return isOnFriendsSite ? std::shared_ptr<IPurchaser>(std::make_shared<FacebookWebhookIAPProvider>())
                               : std::make_shared<PlayMoneyStore>(runtime.preferences);
    });
    parts.AddService<IAPService>(6);
    parts.AddFeature<ShopFeature>(15);
    parts.AddComponents<ShopPackView, BaseShopView, ShopPopupView, PurchaseConfirmPopupView, DailyPackView,
                        LivesPackView, TryButtonView, OfferPopupView, NoAdsBundleView, NoAdsLobbyButton>();
}

}  // namespace vantrel
