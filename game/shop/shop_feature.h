#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/analytics/bi_analytics_events.h"
#include "game/items/items.h"

namespace vantrel {

class SceneObject;
struct InboxMessageData;

/// Something that the shop sells, for coins or for money.
struct ShopProductData {
    std::string id, priceType;
    int price = 0;              ///< in coins
    std::string googlePlaySku;  ///< by which the store knows it
    std::string storePrice;     ///< as the store writes it
    std::string title;
    std::vector<ItemGameContent> items;

    bool IsCoinsPrice() const { return priceType == "coins"; }
};
BOOST_DESCRIBE_STRUCT(ShopProductData, (), (id, priceType, price, googlePlaySku, storePrice, title, items))

/// What there were too few coins for.
enum class OutOfCoinsReason {
    Unknown,
    Undo,
    Shuffle,
    ThreeOut,
    Joker,
    RefillLives,
    Continue,
    Cookies,
    DailyChallenge
};
BOOST_DESCRIBE_ENUM(OutOfCoinsReason, Unknown, Undo, Shuffle, ThreeOut, Joker, RefillLives, Continue, Cookies,
                    DailyChallenge)

/// What can be bought, and buying it. Whatever was bought comes as a letter, which pays once: it lies with
/// the server, or in the player's record, until the player has it.
class ShopFeature : public BaseFeature {
public:
    /// Fetches what there is to buy. Without it the game goes on, and the shop stays closed.
    void Load(Done onComplete);
    const std::vector<ShopProductData>& Products() const { return _products; }

    /// Asks first when it costs money. False with too few coins.
    bool Buy(const ShopProductData& product);

    void ShowShop();
    /// For a button that costs more coins than there are: the shop, or a word at the button when there is
    /// none.
    void OfferCoins(SceneObject& button, OutOfCoinsReason reason = OutOfCoinsReason::Unknown);

private:
    void Pay(const ShopProductData& product);
    void Claimed(const InboxMessageData& message);
    void TellAnalytics(const std::string& productId, EventCategory category) const;

    std::vector<ShopProductData> _products;
    /// By product. One that was never answered is sent again under its number, so that nobody pays twice.
    std::map<std::string, std::string> _orders;
    bool _isPaying = false;
    Subscription _claims;
};

}  // namespace vantrel
