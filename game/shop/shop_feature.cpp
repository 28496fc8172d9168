/*
 * Sells products for coins or for money, and delivers both through the mailbox. Load fetches the
 * product list and listens for claimed purchases. Buy withdraws coins and files a receipt, or
 * opens a question whose confirmation leads to Pay, which posts an order and hands the letter in
 * the reply to the mailbox. A purchase counts as completed only when Claimed runs, which notes the
 * time and tells analytics. Pay and its reply share _orders and _isPaying.
 */
#include "game/shop/shop_feature.h"

#include "engine/base/log.h"
#include "framework/core/enum_names.h"
#include "framework/net/http_service.h"
#include "framework/popups/popup_service.h"
#include "framework/popups/system_alerts_service.h"
#include "framework/states/tooltip_service.h"
#include "framework/ui/localized_text.h"
#include "game/analytics/bi_analytics_events.h"
#include "game/clock/date_time_utils.h"
#include "game/inventory/inventory_service.h"
#include "game/login/login_service.h"
#include "game/mailbox/mailbox_feature.h"
#include "game/shop/shop_popups.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

namespace {

struct PurchaseRequest {
    std::string order, productId;
};
BOOST_DESCRIBE_STRUCT(PurchaseRequest, (), (order, productId))

struct PurchaseResponse {
    InboxMessageData message;
};
BOOST_DESCRIBE_STRUCT(PurchaseResponse, (), (message))

}  // namespace

void ShopFeature::Load(Done onComplete) {
    _claims = GetFeature<MailboxFeature>()->OnPurchaseClaimed.Add(
        [this](const InboxMessageData& message) { Claimed(message); });
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Get<std::vector<ShopProductData>>(
        login->ServerConfigUrl() + "catalogs/shop-products",
        [this, onComplete](const APIResponse<std::vector<ShopProductData>>& response) {
            // A failed fetch leaves the former list as it was, and onComplete is called either
            // way.
            if (response.Success()) _products = response.Data;
            Report(onComplete);
        },
        login->SignedOptions());
}

bool ShopFeature::Buy(const ShopProductData& product) {
    // For money, true means only that the question was put, not that anything is paid. The closure
    // holds its own copy of the product, since it runs after Buy has returned.
    if (!product.IsCoinsPrice()) {
        GetService<PopupService>()->ShowNew<PurchaseConfirmPopupController>(
            PopupDisplayMode::OnTopShowPrevious, product, [this, product] { Pay(product); });
        return true;
    }
    Items price;
    price._coins = {{product.price}};
    auto* inventory = GetService<InventoryService>();
    // Checked before the save begins, so that with too few coins nothing is withdrawn or filed.
    if (!inventory->CanWithdraw(price)) return false;
    InboxMessageData receipt;
    receipt.type = EnumName(MailboxMessageType::purchaseFulfillment);
    receipt.title = Localized("Thank you!");
    receipt.args.productId = product.id;
    receipt.args.items = product.items;
    // Both changes belong in one save: apart, a stored record could lack the coins and the receipt
    // alike.
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        inventory->Withdraw(price);
        GetFeature<MailboxFeature>()->AddPurchaseConfirmationMessage(receipt);
    });
    return true;
}

void ShopFeature::Pay(const ShopProductData& product) {
    // While one payment is under way, a second call does nothing, whatever its product. The reply
    // clears the flag first, on success and failure alike.
    if (std::exchange(_isPaying, true)) return;
    TellAnalytics(product.id, EventCategory::intent);
    std::string& order = _orders[product.id];
    // The number is the time in milliseconds at the first attempt. A retry after an unanswered one
    // finds it still here and sends the same.
    if (order.empty()) order = std::to_string(ToUnixMs(DateTimeUtils::GetUtcNow()));
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<PurchaseRequest, PurchaseResponse>(
        login->ServerConfigUrl() + "purchases", PurchaseRequest{order, product.googlePlaySku},
        [this, id = product.id](const APIResponse<PurchaseResponse>& response) {
            _isPaying = false;
            // Error codes from Parse upwards leave open whether the server took the order, so its
            // number stays for the retry. Success and lower codes settle it, and the next purchase
            // gets a new number.
            const bool isAnswered =
                response.Success() || response.ErrorCode() < static_cast<int>(APIErrorCodes::Parse);
            if (isAnswered) _orders.erase(id);
            // A successful reply whose letter has no id counts as a failure too, as there is
            // nothing to deliver.
            if (response.Failed() || response.Data.message.id.empty()) {
                LogError("Failed to purchase " + id + ": " + response.ToString());
                TellAnalytics(id, EventCategory::failed);
                GetService<SystemAlertsService>()->ShowAlertMessage(
                    {Localized("Purchase status"),
                     Localized("We’re sorry! We couldn't \n complete your purchase. \n Please try again"),
                     Localized("Got it"),
                     {}});
                return;
            }
            InboxMessageData letter = response.Data.message;
            letter.title = Localized("Thank you!");
            GetFeature<MailboxFeature>()->AddMessage(std::move(letter));
        },
        login->SignedOptions());
}

void ShopFeature::Claimed(const InboxMessageData& message) {
    auto* user = GetFeature<UserStateFeature>();
    user->UserStateData()->dynamicDifficultyData.lastPurchaseTime = ToUnixMs(DateTimeUtils::GetUtcNow());
    user->SaveUserData();
    TellAnalytics(message.args.productId, EventCategory::completed);
}

void ShopFeature::TellAnalytics(const std::string& productId, EventCategory category) const {
    // Analytics may be absent, and a purchase must not depend on it.
    if (auto* analytics = Services()->Find<IBIAnalyticsService>())
        analytics->Emit(BIAnalyticsEvent::purchase, category, {{"pack_id", Value(productId)}});
}

void ShopFeature::ShowShop() {
    GetService<PopupService>()->ShowNew<ShopPopupController>(PopupDisplayMode::OnTopShowPrevious);
}

void ShopFeature::OfferCoins(SceneObject& button, OutOfCoinsReason reason) {
    if (auto* analytics = Services()->Find<IBIAnalyticsService>())
        analytics->Emit(BIAnalyticsEvent::out_of_coins, EventCategory::completed,
                        {{"reason", EnumName(reason)}});
    // The list is empty until a fetch brings products, and then there is no shop worth opening.
    if (!_products.empty()) return ShowShop();
    GetService<TooltipService>()->ShowTooltip(Localized("No enough coins"), button);
}

}  // namespace vantrel
