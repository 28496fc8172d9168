#include "game/goods/wing.h"

#include "framework/client/parts.h"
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
    parts.AddService<IPurchaser, PlayMoneyStore>(6);
    parts.AddService<IAPService>(6);
    parts.AddFeature<ShopFeature>(15);
    parts.AddComponents<ShopPackView, BaseShopView, ShopPopupView, PurchaseConfirmPopupView, DailyPackView,
                        LivesPackView, TryButtonView, OfferPopupView, NoAdsBundleView, NoAdsLobbyButton>();
}

}  // namespace vantrel
