#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/store/purchaser.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

class Preferences;

struct PlayMoneyOffer {
    std::string Key, Title;
    double Price = 0;
};
BOOST_DESCRIBE_STRUCT(PlayMoneyOffer, (), (Key, Title, Price))

struct PlayMoneyStoreConfig : BaseFeatureConfig {
    std::string Currency;
    std::vector<PlayMoneyOffer> Offers;
};
BOOST_DESCRIBE_STRUCT(PlayMoneyStoreConfig, (BaseFeatureConfig), (Currency, Offers))

/// A store that takes no money: a question takes the place of the payment.
class PlayMoneyStore : public IPurchaser {
public:
    explicit PlayMoneyStore(Preferences& preferences) : _preferences(preferences) {}

    void InitializePurchasing(const std::vector<ProductInfo>& catalog, Done onInitialized) override;
    std::optional<ProductMetadata> TryGetProductMetadata(const std::string& productId) const override;
    void BuyProductId(const std::string& productId, CallBack onComplete) override;
    std::vector<StorePurchase> PendingPurchases() const override;
    void ConfirmPendingPurchase(const StorePurchase& purchase) override;

private:
    bool Keep(const std::vector<StorePurchase>& pending);

    Preferences& _preferences;
};

class PurchaseConfirmPopupView : public BasePopupView {
public:
    Ref<ExtendedText> _title;
    Ref<ExtendedButton> _buyButton;

    BOOST_DESCRIBE_CLASS(PurchaseConfirmPopupView, (BasePopupView), (_title, _buyButton), (), ())
};

/// Asks before something is bought, so that nobody spends money by a slip of the finger.
class PurchaseConfirmPopupController : public BasePopupController<PurchaseConfirmPopupView> {
public:
    PurchaseConfirmPopupController(ProductMetadata product, std::function<void()> onConfirm,
                                   std::function<void()> onCancel)
        : _product(std::move(product)), _onConfirm(std::move(onConfirm)) {
        DefaultAssetName = "PurchaseConfirmPopup";
        Closed = std::move(onCancel);
    }

protected:
    void OnViewLoaded() override;

private:
    const ProductMetadata _product;
    const std::function<void()> _onConfirm;
};

}  // namespace vantrel
