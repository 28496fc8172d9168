#include "game/goods/shop/shop_feature.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/contains.h"
#include "engine/records/entry_by_entry.h"
#include "engine/records/json.h"
#include "engine/text/number_format.h"
#include "framework/content/content_schema.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/net/http_service.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/platform/device_service.h"
#include "framework/popups/popup_service.h"
#include "framework/store/iap_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/mailbox/mailbox_records.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/rewards/reward_text.h"
#include "game/goods/shop/offer_popup.h"
#include "game/goods/shop/shop_popup.h"
#include "game/goods/shop/shop_records.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/items/item_kinds.h"
#include "game/ground/items/paid_names.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

/// Whether there is anything in it, also in its chests.
static bool IsWorthBuying(const std::vector<ItemGameContent>& items) {
    return std::ranges::any_of(items, [](const ItemGameContent& item) {
        const ItemKind* kind = KindSentAs(item.type, item.variant);
        return kind && kind->type == ItemType::Chest ? IsWorthBuying(item.contents) : item.amount > 0;
    });
}

void ShopFeature::Initialize() {
    Listen(GetFeature<MailboxFeature>()->OnPurchaseClaimed,
           [this](const InboxMessageData& message) { ClaimPurchase(message); });
}

void ShopFeature::FetchProducts(Done onComplete) {
    (void)isContentRecord<ShopProductData>;  // where there is no server, they come from the content
    auto* login = GetService<LoginService>();
    using Products = EntryByEntry<ShopProductData>;
    GetService<HTTPService>()->Get<Products>(
        login->ServerConfigUrl() + "catalogs/shop-products",
        [this, onComplete](const APIResponse<Products>& response) {
            if (response.Success()) Open(response.Data);
            Report(onComplete);
        },
        login->SignedOptions());
}

void ShopFeature::Open(std::vector<ShopProductData> products) {
    std::vector<ProductInfo> catalog;
    for (const ShopProductData& product : products) {
        if (!product.IsCoinsPrice()) catalog.push_back({product.googlePlaySku});
    }
    // The pass is worth its price by itself.
    const auto isWorthBuying =
        [pass = GetFeature<PremiumFeature>()->ProductId()](const ShopProductData& product) {
            const auto& first = product.firstPurchase;
            return product.id == pass || (IsWorthBuying(product.items) &&
                                          (!first || first->items.empty() || IsWorthBuying(first->items)));
        };
    // The store knows those for newer games too, and keeps what was paid for them.
    std::erase_if(products, [&](const ShopProductData& product) {
        return !product.IsKnown() || !isWorthBuying(product);
    });
    _products = std::move(products);
    if (!catalog.empty()) GetService<IAPService>()->InitializePurchasing(std::move(catalog));
}

const ShopGameContent* ShopFeature::ShopConfig() const {
    return GetFeature<GameContentFeature>()->Settings(&ShopSettings::shop);
}

const ShopProductData* ShopFeature::TryGetProduct(const std::string& id) const {
    const auto product = std::ranges::find(_products, id, &ShopProductData::id);
    return product == _products.end() ? nullptr : &*product;
}

bool ShopFeature::IsFirstTimePurchase(const ShopProductData& product) const {
    const auto& bought = GetFeature<UserStateFeature>()->Part<ShopRecord>().notFirstTimePurchasePackIds;
    return product.firstPurchase && !product.firstPurchase->items.empty() && product.purchaseCount == 0 &&
           !Contains(bought, product.id);
}

std::string ShopFeature::PriceOf(const ShopProductData& product) const {
    if (product.IsCoinsPrice()) return PriceText(product.price);
    const auto metadata = GetService<IAPService>()->TryGetProductMetadata(product.googlePlaySku);
    return metadata ? PriceText(*metadata) : Localized("Buy");
}

Items ShopFeature::ItemsOf(const ShopProductData& product) const {
    return FromGameContentItems(IsFirstTimePurchase(product) ? product.firstPurchase->items : product.items);
}

bool ShopFeature::IsForSale(const ShopProductData& product) const {
    return ItemsOf(product)._noAds.empty() || GetFeature<AdsFeature>()->SellsPeace();
}

bool ShopFeature::IsOwned(const ShopProductData& product) const {
    const auto* premium = GetFeature<PremiumFeature>();
    return product.id == premium->ProductId() && premium->WasPurchased();
}

/// A time of endless power-ups has a report of its own, which names its price.
static bool HasInfinitePowerUps(const ShopProductData& product) {
    return std::ranges::any_of(product.items,
                               [](const auto& item) { return item.type == "infinitePowerups"; });
}

bool ShopFeature::Buy(const ShopProductData& product) {
    const Items price = Some(ItemType::Coins, product.price);
    auto* inventory = GetService<InventoryService>();
    if (!inventory->CanWithdraw(price)) return false;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        inventory->Withdraw(price);
        ShowFakePurchaseConfirmPopup(product);
    });
    if (HasInfinitePowerUps(product))
        TrackFlow(BIAnalyticsEvent::infinite_pu_bundle_purchase, CurrencyFlowType::Out, price);
    return true;
}

/// The shop's own title is as short as its shelf wants it, and says "Chest" for a chest of coins.
std::string ShopFeature::FullNameOf(const ShopProductData& product) const {
    const auto metadata = GetService<IAPService>()->TryGetProductMetadata(product.googlePlaySku);
    return metadata ? metadata->localizedTitle : Localized(product.title);
}

void ShopFeature::ShowFakePurchaseConfirmPopup(const ShopProductData& product, bool isRestored) {
    InboxMessageData letter;
    letter.type = EnumName(MailboxMessageType::purchaseFulfillment);
    letter.title = Localized("Thank you!");
    letter.description = FullNameOf(product);
    letter.args.productId = product.id;
    letter.order = NewGuid();
    letter.ManualItems = ItemsOf(product);
    GetFeature<MailboxFeature>()->AddPurchaseConfirmationMessage(std::move(letter), !isRestored);
}

void ShopFeature::Purchase(const std::string& productId, Done onComplete) {
    const ShopProductData* product = TryGetProduct(productId);
    const auto refuse = [&](const std::string& reason) {
        GetService<MonoService>()->WaitForUpdateFrames(
            1, [reason, onComplete] { Report(onComplete, Result::Failure(reason)); });
    };
    if (!product) {
        Debugger::LogError("Failed to find product with id: ", productId);
        return refuse("Failed to find product with id: " + productId);
    }
    const double now = GetService<MonoService>()->GetClock().Time();
    if (_pendingSince) {
        // The store's window covers the game: whoever can still buy after this time sees none any more.
        constexpr double longestOpening = 5;
        if (now - *_pendingSince > longestOpening) {
            _pendingSince.reset();
            TellOfPendingPurchase();
        }
        return refuse("Previous purchase in progress");
    }
    if (!GetFeature<UserStateFeature>()->SaveOrTell()) return refuse("A purchase can't be written down");
    CloseOrders();  // or the new order would be taken for an earlier one
    if (IsStillClosing(product->googlePlaySku)) {
        TellOfPendingPurchase();
        return refuse("The store has not closed the last order yet");
    }
    _pendingSince = now;
    SentPurchaseAnalytics(productId, EventCategory::intent);
    // What the player pays for is written down, since there may be less in it when it comes.
    ShopProductData sold = *product;
    if (IsFirstTimePurchase(*product)) sold.items = product->firstPurchase->items;
    sold.firstPurchase.reset();
    GetService<IAPService>()->BuyProductId(
        product->googlePlaySku, ToJson(sold), [this, now, productId, onComplete](const PurchaseResult& paid) {
            if (_pendingSince == now) _pendingSince.reset();  // there may be a later one
            if (paid.Success()) {
                HandleRestoredPurchases(&paid.Data);
                return Report(onComplete);
            }
            const bool isCancelled = paid.FailureReason == PurchaseFailureReason::UserCancelled;
            const auto code =
                isCancelled ? PurchaseRequestErrorCode::Cancelled : PurchaseRequestErrorCode::Other;
            const std::string message =
                "Failed to purchase " + productId + " " + std::string(EnumName(paid.FailureReason));
            if (!isCancelled) Debugger::LogError(message, paid.ToString());
            if (paid.FailureReason == PurchaseFailureReason::ExistingPurchasePending) TellOfPendingPurchase();
            SentPurchaseAnalytics(productId, EventCategory::failed);
            Report(onComplete, Result::Failure(message, static_cast<int>(code)));
        });
}

void ShopFeature::TellOfPendingPurchase() {
    if (auto* alerts = Services()->Find<SystemAlertsService>())
        alerts->ShowAlertMessage(
            {"Purchase status",
             "Your last purchase isn’t through yet. What you have paid for will come by itself.", "Got it",
             ""});
}

/// How a payment is remembered whose goods have come: an order may hold several products.
static std::string MarkOf(const StorePurchase& purchase) { return purchase.order + " " + purchase.productId; }

/// Earlier versions remembered only the order.
static bool Marks(const std::string& mark, const StorePurchase& purchase) {
    return mark == MarkOf(purchase) || (!purchase.order.empty() && mark == purchase.order);
}

/// Older games kept no payload, and let their server send the goods. When its letter waits too, that one
/// counts as taken out.
void ShopFeature::Deliver(const StorePurchase& purchase, bool isRestored) {
    if (isRestored) Debugger::Log("[Shop] Got purchase restore for product " + purchase.productId);
    auto* user = GetFeature<UserStateFeature>();
    ShopProductData product;
    const std::string payload = GetService<IAPService>()->PayloadOf(purchase);
    if (FromSaved(payload, product)) {
        if (!product.IsKnown()) return;  // it waits for the newer game that has sold it
    } else {
        const auto known = std::ranges::find(_products, purchase.productId, &ShopProductData::googlePlaySku);
        if (known == _products.end())
            return Debugger::LogError("Tried to restore an product sku that doesn't exist",
                                      purchase.productId);
        product = *known;
    }
    user->Part<ShopRecord>().deliveredOrders.push_back(MarkOf(purchase));
    if (payload.empty()) user->Part<MailboxRecord>().claimedMessages.push_back("purchase-" + purchase.order);
    Debugger::Log(std::string("[Shop] Generating purchase confirm popup (is restored purchase? ") +
                  (isRestored ? "True)" : "False)"));
    ShowFakePurchaseConfirmPopup(product, isRestored);
}

void ShopFeature::HandleRestoredPurchases(const StorePurchase* latest) {
    std::vector<StorePurchase> paid = GetService<IAPService>()->PendingPurchases();
    // The store's list may be late, or name the order in another way. One without a number comes by the
    // server's letter.
    const bool isListed = latest && std::ranges::any_of(paid, [&](const StorePurchase& purchase) {
                              return purchase.productId == latest->productId && !IsDelivered(purchase);
                          });
    if (latest && !latest->order.empty() && !isListed) paid.push_back(*latest);
    if (paid.empty()) return CloseOrders();
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        for (const StorePurchase& purchase : paid) {
            // The store may name one twice.
            if (!IsDelivered(purchase)) Deliver(purchase, !latest || purchase.productId != latest->productId);
        }
    });
    if (user->IsOnDisk()) CloseOrders();
}

bool ShopFeature::IsDelivered(const StorePurchase& purchase) const {
    return std::ranges::any_of(GetFeature<UserStateFeature>()->Part<ShopRecord>().deliveredOrders,
                               [&](const std::string& mark) { return Marks(mark, purchase); });
}

/// Whether the store still holds an order whose goods have come. Until it lets go, it has no new one to sell.
bool ShopFeature::IsStillClosing(const std::string& storeProductId) const {
    return std::ranges::any_of(GetService<IAPService>()->PendingPurchases(), [&](const auto& purchase) {
        return purchase.productId == storeProductId && IsDelivered(purchase);
    });
}

/// Lets the store forget the orders whose goods have come; only those whose goods are on the disk have.
void ShopFeature::CloseOrders() {
    auto* iap = GetService<IAPService>();
    if (!iap->IsPurchasingInitialized()) return;
    auto* user = GetFeature<UserStateFeature>();
    auto& delivered = user->Part<ShopRecord>().deliveredOrders;
    for (const StorePurchase& purchase : iap->PendingPurchases()) {
        if (!IsDelivered(purchase)) continue;
        Debugger::Log("[Claim purchase] [ConfirmPendingPurchase] id " + purchase.productId);
        iap->ConfirmPendingPurchase(purchase);
    }
    const auto isOpen = [open = iap->PendingPurchases()](const std::string& mark) {
        return std::ranges::any_of(open,
                                   [&](const StorePurchase& purchase) { return Marks(mark, purchase); });
    };
    ForgetOldest(delivered, isOpen);
    // The next payment without a number has the same mark, and the game may end right after it.
    const auto isOver = [&](const std::string& mark) { return mark.starts_with(' ') && !isOpen(mark); };
    if (std::erase_if(delivered, isOver) > 0) user->SaveUserData();
}

void ShopFeature::ClaimPurchase(const InboxMessageData& message) {
    const std::string& productId = message.args.productId;
    Debugger::Log("[Claim purchase] id " + productId);
    if (productId.empty()) return;
    SentPurchaseAnalytics(productId, EventCategory::completed, MailboxFeature::ItemsOf(message));
    auto& bought = GetFeature<UserStateFeature>()->Part<ShopRecord>().notFirstTimePurchasePackIds;
    if (!Contains(bought, productId)) bought.push_back(productId);
    auto* premium = GetFeature<PremiumFeature>();
    if (productId == premium->ProductId()) premium->OnPremiumPurchaseComplete();
    OnPurchaseClaimed.Raise(productId);
    const ShopProductData* product = TryGetProduct(productId);
    if (!product) return Debugger::LogError("Tried claiming a product sku that doesn't exist", productId);
    if (product->IsCoinsPrice()) return;
    std::map<std::string, std::string> revenue;
    if (const auto metadata = GetService<IAPService>()->TryGetProductMetadata(product->googlePlaySku))
        revenue = {{"iso", metadata->isoCurrencyCode},
                   {"revenue", FixedDecimals(metadata->localizedPrice, 2)}};
    TrackEvent(MarketingAnalyticsEvent::purchase, std::move(revenue));
}

void ShopFeature::SentPurchaseAnalytics(const std::string& productId, EventCategory category,
                                        const Items& received) const {
    Value::Map properties{{"pack_id", Value(productId)}};
    if (category == EventCategory::completed) {
        AddFlow(CurrencyFlowType::In, received, properties);
        const ShopProductData* product = TryGetProduct(productId);
        if (product && product->IsCoinsPrice() && !HasInfinitePowerUps(*product))
            AddFlow(CurrencyFlowType::Out, Some(ItemType::Coins, product->price), properties);
    }
    TrackEvent(BIAnalyticsEvent::purchase, category, std::move(properties));
}

int64_t ShopFeature::DailyPackSecondsLeft() const {
    constexpr int64_t day = 24 * 60 * 60 * 1000;
    return DateTimeUtils::SecondsLeft(GetFeature<UserStateFeature>()->Part<ShopRecord>().dailyPackClaimTime +
                                      day);
}

std::vector<StoredTime> ShopFeature::StoredTimes() {
    return {{.name = "daily_pack",
             .time = GetFeature<UserStateFeature>()->Part<ShopRecord>().dailyPackClaimTime,
             .longest = std::chrono::hours(0)}};
}

void ShopFeature::ClaimDailyPack(const Items& items) {
    if (DailyPackSecondsLeft() > 0) return;
    TrackFlow(BIAnalyticsEvent::claim_daily_pack, CurrencyFlowType::In, items);
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        user->Part<ShopRecord>().dailyPackClaimTime = ToUnixMs(DateTimeUtils::GetUtcNow());
        GetService<InventoryService>()->Deposit(items);
    });
    OnDailyPackClaimed.Raise();
}

void ShopFeature::ShowShop(bool onTop) {
    GetService<PopupService>()->ShowNew<ShopPopupController>(onTop ? PopupDisplayMode::OnTopShowPrevious
                                                                   : PopupDisplayMode::Regular);
}

void ShopFeature::ShowOffer(std::string productId, std::string view) {
    const ShopProductData* product = TryGetProduct(productId);
    const bool hasPrice = product && GetService<IAPService>()->TryGetProductMetadata(product->googlePlaySku);
    if (productId == GetFeature<PremiumFeature>()->ProductId() && !hasPrice) {
        const auto word = [](bool isTrue) { return isTrue ? "True" : "False"; };
        Debugger::LogError(
            "Premium product is not available!",
            std::string("shopPackAvailable ") + word(product) + " productDataAvailable " + word(hasPrice));
        return Purchase(productId);  // which tells the player why
    }
    GetService<PopupService>()->ShowNew<OfferPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                              std::move(productId), std::move(view));
}

void ShopFeature::OfferCoins(SceneObject& button, std::optional<OutOfCoinsReason> reason) {
    if (reason) TrackEvent(BIAnalyticsEvent::out_of_coins, {{"reason", EnumName(*reason)}});
    if (HasProducts()) return ShowShop();
    FetchProducts({});  // for the next time
    GetService<TooltipService>()->ShowTooltip(Localized("No enough coins"), button);
}

}  // namespace vantrel
