#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/reward_cards_view.h"
#include "game/goods/shop/iap_service.h"
#include "game/goods/shop/shop_feature.h"

namespace vantrel {

class Preferences;

/// A store that takes no money: a question takes the place of the payment.
class PlayMoneyStore : public IAPService {
public:
    explicit PlayMoneyStore(Preferences& preferences) : _preferences(preferences) {}

    void BuyProductId(const ShopProductData& product, CallBack onComplete) override;
    std::vector<StorePurchase> PendingPurchases() const override;
    void ConfirmPendingPurchase(const std::string& order) override;

private:
    void Keep(const std::vector<StorePurchase>& pending);

    Preferences& _preferences;
};

class PurchaseConfirmPopupView : public BasePopupView {
public:
    Ref<ExtendedText> _title;
    Ref<RewardCardsView> _packageView;
    Ref<ExtendedButton> _buyButton;

    BOOST_DESCRIBE_CLASS(PurchaseConfirmPopupView, (BasePopupView), (_title, _packageView, _buyButton), (),
                         ())
};

/// Asks before something is bought, so that nobody spends money by a slip of the finger.
class PurchaseConfirmPopupController : public BasePopupController<PurchaseConfirmPopupView> {
public:
    PurchaseConfirmPopupController(ShopProductData product, Items items, std::function<void()> onConfirm)
        : _product(std::move(product)), _items(std::move(items)), _onConfirm(std::move(onConfirm)) {
        DefaultAssetName = "PurchaseConfirmPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const ShopProductData _product;
    const Items _items;
    const std::function<void()> _onConfirm;
};

}  // namespace vantrel
