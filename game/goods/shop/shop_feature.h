#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/goods/inventory/out_of_coins_reason.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/items/items.h"

namespace vantrel {

class SceneObject;
struct InboxMessageData;
struct ShopGameContent;
struct StorePurchase;

/// What comes instead when a product is bought for the first time. Without `items`, the usual ones do.
struct FirstPurchaseData {
    std::vector<ItemGameContent> items;
    std::string valueText;  ///< as below
};
BOOST_DESCRIBE_STRUCT(FirstPurchaseData, (), (items, valueText))

/// Something that the shop sells, for coins or for money.
struct ShopProductData {
    std::string id, priceType;
    int price = 0;              ///< in coins
    std::string googlePlaySku;  ///< by which the store knows it
    std::string title;
    std::vector<ItemGameContent> items;
    std::string valueText;  ///< says on a shelf how much it is; without it, its coins are counted
    std::optional<FirstPurchaseData> firstPurchase;
    int purchaseCount = 0;  ///< how often the player has bought it

    /// What is sold for money may name any price in coins.
    static constexpr FieldNote fieldNotes[] = {{"price", AnyNumber}, {"purchaseCount", AnyNumber}};

    bool IsCoinsPrice() const { return priceType == "coins"; }
    /// Whether this game can give all of it, and knows what it costs: without a price it would be free.
    bool IsKnown() const {
        return (!IsCoinsPrice() || price > 0) && AreAllKnown(items) &&
               (!firstPurchase || AreAllKnown(firstPurchase->items));
    }
};
BOOST_DESCRIBE_STRUCT(ShopProductData, (),
                      (id, priceType, price, googlePlaySku, title, items, valueText, firstPurchase,
                       purchaseCount))

/// The reasons why the store refuses.
enum class PurchaseRequestErrorCode { Cancelled = 0, Other = 2 };

/// The shop: knows what can be bought, and sells it.
///
/// Whatever is bought comes by letter, and the letter lies in the player's record on the disk before the
/// store hears that it may forget the payment. So everything that was paid for comes, and comes once,
/// whatever happens in between. What can't be written down is not sold.
class ShopFeature : public BaseFeature, public IKeepsTimes {
public:
    /// Fetches what there is to buy, and opens the store. Without it the game goes on, and the shop stays
    /// closed until somebody asks again.
    void FetchProducts(Done onComplete);
    bool HasProducts() const { return !_products.empty(); }
    /// Opens the shop with these products, less those that only a newer game knows.
    void Open(std::vector<ShopProductData> products);
    /// How the shop is laid out, none without content.
    const ShopGameContent* ShopConfig() const;
    /// The product of that id, none without one.
    const ShopProductData* TryGetProduct(const std::string& id) const;
    bool IsFirstTimePurchase(const ShopProductData& product) const;
    /// The price in coins, or as the store names it. While that is closed, a word that invites to buy.
    std::string PriceOf(const ShopProductData& product) const;
    /// What the player would get for a product now.
    Items ItemsOf(const ShopProductData& product) const;
    /// Whether it is worth its price now: nobody pays for peace where no advertisement comes by itself.
    bool IsForSale(const ShopProductData& product) const;
    /// Whether there is nothing more to get, since the player has the product for good.
    bool IsOwned(const ShopProductData& product) const;

    /// Buys a product for coins, at once. False when there are too few.
    bool Buy(const ShopProductData& product);
    /// Buys a product for money, one at a time. Reports once, in a later frame: when the goods have come, or
    /// why they have not, with a `PurchaseRequestErrorCode` when the store has refused.
    ///
    /// The store may never answer: its window was lost, or a parent has yet to agree. What was paid for then
    /// comes with the next visit to the lobby.
    void Purchase(const std::string& productId, Done onComplete = {});
    /// Brings what was paid for and has not come yet. All but `latest`, which was paid for just now, is from
    /// earlier runs.
    void HandleRestoredPurchases(const StorePurchase* latest = nullptr);
    /// Raised with the product's id, in the save in which the player gets it.
    Event<const std::string&> OnPurchaseClaimed;

    /// How long the player waits for the shop's present, one a day. 0 or less when it is there.
    int64_t DailyPackSecondsLeft() const;
    Event<> OnDailyPackClaimed;
    void ClaimDailyPack(const Items& items);
    std::vector<StoredTime> StoredTimes() override;

    /// Shows the shop, over what is open or once that has closed.
    void ShowShop(bool onTop = true);
    /// Shows a popup for one product alone.
    void ShowOffer(std::string productId, std::string view);
    /// Offers coins for a button that costs more than there are: the shop, or a word at the button when there
    /// is none. With a reason it is reported.
    void OfferCoins(SceneObject& button, std::optional<OutOfCoinsReason> reason = {});

protected:
    void Initialize() override;

private:
    void TellOfPendingPurchase();
    bool IsDelivered(const StorePurchase& purchase) const;
    void Deliver(const StorePurchase& purchase, bool isRestored);
    bool IsStillClosing(const std::string& storeProductId) const;
    void CloseOrders();
    std::string FullNameOf(const ShopProductData& product) const;
    void ShowFakePurchaseConfirmPopup(const ShopProductData& product, bool isRestored = false);
    void ClaimPurchase(const InboxMessageData& message);
    /// `received` is what the player got, which may be more or less than the product holds by then.
    void SentPurchaseAnalytics(const std::string& productId, EventCategory category,
                               const Items& received = {}) const;

    std::vector<ShopProductData> _products;
    std::optional<double> _pendingSince;  ///< when the purchase began that the store has yet to answer
};

}  // namespace vantrel
