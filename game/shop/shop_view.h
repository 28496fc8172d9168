/*
 * Declares the views of the shop's list and the controller that fills them. A BaseShopView holds
 * the coin chip and one pattern pack, and it makes its own controller, so that the same list works
 * wherever the view is placed.
 */
#pragma once

#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/rewards/currency_chip_view.h"
#include "game/rewards/reward_cards_view.h"

namespace vantrel {

struct ShopProductData;

// One product on sale. The fields are widgets, listed again in the description below so that
// reflection can find them.
class ShopPackView : public BaseView {
public:
    Ref<ExtendedText> _productTitle;
    Ref<RewardCardsView> _packageView;
    Ref<ExtendedButton> _purchaseBtn;
    Ref<Label> _storePrice, _coinPrice;
    Ref<SceneObject> _coinPriceGroup;

    void Show(const ShopProductData& product);

    BOOST_DESCRIBE_CLASS(ShopPackView, (BaseView),
                         (_productTitle, _packageView, _purchaseBtn, _storePrice, _coinPrice,
                          _coinPriceGroup),
                         (), ())
};

class BaseShopView : public BaseView {
public:
    Ref<CurrencyChipView> _coins;
    Ref<ShopPackView> _pack;  ///< copied for each product

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(BaseShopView, (BaseView), (_coins, _pack), (), ())
};

/// All that is for sale, in the lobby as in the popup.
class BaseShopController : public BaseViewController<BaseShopView> {
protected:
    void OnViewLoaded() override;
    // Left empty, so that the base class's automatic opening transition is not set up for this
    // list.
    void InitializeAutoInTransition() override {}
};

}  // namespace vantrel
