#include "game/goods/shop/shop_feature.h"

#include <algorithm>

#include "engine/base/log.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/net/http_service.h"
#include "framework/overlays/loading_screen.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/mailbox/mailbox_records.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/shop/iap_service.h"
#include "game/goods/shop/offer_popup.h"
#include "game/goods/shop/shop_popup.h"
#include "game/goods/shop/shop_records.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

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
            if (response.Success()) _products = response.Data;
            Report(onComplete);
        },
        login->SignedOptions());
}

const ShopGameContent* ShopFeature::ShopConfig() const {
    const auto& shop = GetFeature<GameContentFeature>()->Content(&ShopSettings::shop).data;
    return shop ? &*shop : nullptr;
}

const ShopProductData* ShopFeature::TryGetProduct(const std::string& id) const {
    const auto product = std::find_if(_products.begin(), _products.end(),
                                      [&id](const ShopProductData& other) { return other.id == id; });
    return product == _products.end() ? nullptr : &*product;
}

bool ShopFeature::IsFirstTimePurchase(const ShopProductData& product) const {
    const auto& bought = GetFeature<UserStateFeature>()->Part<ShopRecord>().notFirstTimePurchasePackIds;
    return product.firstPurchase && product.purchaseCount == 0 &&
           std::find(bought.begin(), bought.end(), product.id) == bought.end();
}

Items ShopFeature::ItemsOf(const ShopProductData& product) const {
    return FromGameContentItems(IsFirstTimePurchase(product) ? product.firstPurchase->items : product.items);
}

bool ShopFeature::IsOwned(const ShopProductData& product) const {
    return product.id == PremiumFeature::ProductId && GetFeature<PremiumFeature>()->WasPurchased();
}

bool ShopFeature::Buy(const ShopProductData& product) {
    Items price;
    price._coins = {{product.price}};
    auto* inventory = GetService<InventoryService>();
    if (!inventory->CanWithdraw(price)) return false;
    InboxMessageData receipt;
    receipt.type = EnumName(MailboxMessageType::purchaseFulfillment);
    receipt.title = Localized("Thank you!");
    receipt.description = Localized(product.title);
    receipt.args.productId = product.id;
    receipt.ManualItems = ItemsOf(product);
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        inventory->Withdraw(price);
        GetFeature<MailboxFeature>()->AddPurchaseConfirmationMessage(receipt);
    });
    return true;
}

void ShopFeature::Purchase(const std::string& productId, Done onComplete) {
    const ShopProductData* product = TryGetProduct(productId);
    if (!product || _pendingPurchase) {
        const Result refusal = Result::Failure(product ? "Previous purchase in progress"
                                                       : "Failed to find product with id: " + productId);
        if (!product) LogError(refusal.ToString());
        return GetService<MonoService>()->WaitForUpdateFrames(
            1, [refusal, onComplete] { Report(onComplete, refusal); });
    }
    _pendingPurchase = true;
    TellAnalytics(productId, EventCategory::intent);
    GetService<IAPService>()->BuyProductId(
        *product, [this, productId, onComplete](const ResultOf<StorePurchase>& paid) {
            if (paid.Failed()) return EndPurchase(productId, paid, onComplete);
            _waiting = LoadingScreenService::Wait();
            Deliver(paid.Data, [this, productId, onComplete](const Result& result) {
                EndPurchase(productId, result, onComplete);
            });
        });
}

/// Until the server has answered for this order, the payment stays pending and is sent again.
void ShopFeature::Deliver(const StorePurchase& purchase, Done onComplete) {
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<StorePurchase, PurchaseResponse>(
        login->ServerConfigUrl() + "purchases", purchase,
        [this, order = purchase.order, onComplete](const APIResponse<PurchaseResponse>& response) {
            constexpr int unknownProduct = 404, deliveredBefore = 409;
            const bool hasCome = response.Success() && !response.Data.message.id.empty();
            if (hasCome || response.ErrorCode() == unknownProduct || response.ErrorCode() == deliveredBefore)
                GetService<IAPService>()->ConfirmPendingPurchase(order);
            if (!hasCome) return Report(onComplete, Result::Failure("the goods have not come"));
            Report(onComplete);
            InboxMessageData letter = response.Data.message;
            letter.title = Localized("Thank you!");
            if (const ShopProductData* product = TryGetProduct(letter.args.productId))
                letter.description = Localized(product->title);
            GetFeature<MailboxFeature>()->AddMessage(std::move(letter));
        },
        login->SignedOptions());
}

void ShopFeature::EndPurchase(const std::string& productId, const Result& result, const Done& onComplete) {
    _pendingPurchase = false;
    _waiting = nullptr;
    if (result.Failed()) TellAnalytics(productId, EventCategory::failed);
    if (result.Failed() && !result.Canceled()) {
        LogError("Failed to purchase " + productId + ": " + result.ToString());
        GetService<SystemAlertsService>()->ShowAlertMessage(
            {Localized("Purchase status"),
             Localized("We’re sorry! We couldn't \n complete your purchase. \n Please try again"),
             Localized("Got it"),
             {}});
    }
    Report(onComplete, result);
}

void ShopFeature::HandleRestoredPurchases() {
    if (_pendingPurchase) return;
    for (const StorePurchase& purchase : GetService<IAPService>()->PendingPurchases()) Deliver(purchase, {});
}

void ShopFeature::Claimed(const InboxMessageData& message) {
    const std::string& productId = message.args.productId;
    TellAnalytics(productId, EventCategory::completed);
    auto& bought = GetFeature<UserStateFeature>()->Part<ShopRecord>().notFirstTimePurchasePackIds;
    if (std::find(bought.begin(), bought.end(), productId) == bought.end()) bought.push_back(productId);
    if (productId == PremiumFeature::ProductId) GetFeature<PremiumFeature>()->OnPremiumPurchaseComplete();
    OnPurchaseClaimed.Raise(productId);
}

void ShopFeature::TellAnalytics(const std::string& productId, EventCategory category) const {
    auto* analytics = Services()->Find<IBIAnalyticsService>();
    if (!analytics) return;
    Value::Map properties{{"pack_id", Value(productId)}};
    const ShopProductData* product = TryGetProduct(productId);
    if (product && category == EventCategory::completed) {
        Items price;
        price._coins = {{product->price}};
        analytics->AddCurrencyProperties(CurrencyFlowType::In, ItemsOf(*product), properties);
        if (product->IsCoinsPrice())
            analytics->AddCurrencyProperties(CurrencyFlowType::Out, price, properties);
    }
    analytics->Emit(BIAnalyticsEvent::purchase, category, std::move(properties));
}

int64_t ShopFeature::DailyPackSecondsLeft() const {
    constexpr int64_t day = 24 * 60 * 60 * 1000;
    return DateTimeUtils::SecondsLeft(GetFeature<UserStateFeature>()->Part<ShopRecord>().dailyPackClaimTime +
                                      day);
}

void ShopFeature::ClaimDailyPack(const Items& items) {
    if (DailyPackSecondsLeft() > 0) return;
    if (auto* analytics = Services()->Find<IBIAnalyticsService>())
        analytics->EmitFlow(BIAnalyticsEvent::claim_daily_pack, CurrencyFlowType::In, items);
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        user->Part<ShopRecord>().dailyPackClaimTime = ToUnixMs(DateTimeUtils::GetUtcNow());
        GetService<InventoryService>()->Deposit(items);
    });
}

void ShopFeature::ShowShop() {
    GetService<PopupService>()->ShowNew<ShopPopupController>(PopupDisplayMode::OnTopShowPrevious);
}

void ShopFeature::ShowOffer(std::string productId, std::string view) {
    GetService<PopupService>()->ShowNew<OfferPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                              std::move(productId), std::move(view));
}

void ShopFeature::OfferCoins(SceneObject& button, OutOfCoinsReason reason) {
    if (auto* analytics = Services()->Find<IBIAnalyticsService>())
        analytics->Emit(BIAnalyticsEvent::out_of_coins, EventCategory::completed,
                        {{"reason", EnumName(reason)}});
    if (!_products.empty()) return ShowShop();
    GetService<TooltipService>()->ShowTooltip(Localized("No enough coins"), button);
}

}  // namespace vantrel
