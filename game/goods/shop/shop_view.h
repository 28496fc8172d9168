#pragma once

#include "engine/animation/tween.h"
#include "engine/render/draw_groups.h"
#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/horizontal_scroll_snap.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/currency_chip_view.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/goods/shop/shop_feature.h"
#include "game/goods/shop/shop_records.h"

namespace vantrel {

/// A product in the shop. Views differ in what they show of it.
class ShopPackView : public BaseView {
public:
    Ref<ExtendedText> _productTitle;
    Ref<Label> _productValueText;
    Ref<PackageViewV2> _packageView;
    Ref<ExtendedButton> _purchaseBtn;
    Ref<Label> _storePrice, _coinPrice;
    Ref<SceneObject> _coinPriceGroup, _popularRibbon, _bestValueRibbon;
    Ref<CanvasGroup> _firstTimeBonus;  ///< says that there is more in it this time
    Ref<SceneObject> _uiParticles;     ///< while the shop is looked at
    Ref<SceneObject> _ownedSign;       ///< in place of the price

    static constexpr FieldNote fieldNotes[] = {{"_productValueText", MayBeUnset},
                                               {"_packageView", MayBeUnset},
                                               {"_firstTimeBonus", MayBeUnset},
                                               {"_uiParticles", MayBeUnset}};
    BOOST_DESCRIBE_CLASS(ShopPackView, (BaseView),
                         (_productTitle, _productValueText, _packageView, _purchaseBtn, _storePrice,
                          _coinPrice, _coinPriceGroup, _popularRibbon, _bestValueRibbon, _firstTimeBonus,
                          _uiParticles, _ownedSign),
                         (), ())
};

class ShopPackController : public SubController<ShopPackView> {
public:
    ShopPackController(ShopProductData product, ShopPackData pack)
        : _product(std::move(product)), _shopPack(std::move(pack)) {}

    void EnableUIParticles(bool isOn);

protected:
    void OnViewLoaded() override;

private:
    void ShowContent();
    void Buy();

    const ShopProductData _product;
    const ShopPackData _shopPack;
    bool _isFirstTimePurchase = false;
};

class BaseShopView : public BaseView {
public:
    /// The groups of packs. Each is there once it has something in it, which comes below "packs".
    Ref<SceneObject> _coinsContainer, _powerupsContainer, _salesContainer;
    Ref<HorizontalScrollSnap> _scrollSnap;  ///< of the sales, with a page for each bundle
    Ref<SceneObject> _bulletsContainer;     ///< a button for each page, with "on" in it
    /// The first page and its button, for players who have hardly a life left.
    Ref<SceneObject> _lifeRefillPack, _lifeRefillBullet;

    /// In seconds: how long all pages take to pass by at first, and how long each one then stays.
    float _initialScrollDuration = 1.5f, _idleScrollDelay = 4;

    /// Raised when the player comes to the shop, or leaves it.
    Event<> OnScreenEnable, OnScreenDisable;
    void OnEnable() override { OnScreenEnable.Raise(); }
    void OnDisable() override { OnScreenDisable.Raise(); }

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(BaseShopView, (BaseView),
                         (_coinsContainer, _powerupsContainer, _salesContainer, _scrollSnap,
                          _bulletsContainer, _lifeRefillPack, _lifeRefillBullet, _initialScrollDuration,
                          _idleScrollDelay),
                         (), ())
};

/// Shows all that is for sale, in the lobby as in the popup.
class BaseShopController : public SubController<BaseShopView> {
protected:
    void OnViewLoaded() override;

private:
    void AskForProducts();
    void ShowPacks();
    /// Adds the packs of the groups that the player has just reached.
    void AddPacks(const std::vector<ShopPackData>& packs, SceneObject& group, SceneObject& container);
    void AddBullet(SceneObject* bullet);
    void OnPageChange(int page);
    bool IsRefillNeeded() const;
    void PlaceRefill(bool isThere);
    void UpdateRefill();
    /// Lets the refill come or go, and the player go on looking at the same offer.
    void BringOrTakeRefill();
    void ScrollPages();
    void FollowPages();
    void LetOffersTakeTouches(bool canBeTouched);
    void PassBy();
    void SwitchOnParticles(size_t pack);
    void WaitForNextPage();
    void StopIdle();

    /// The motion of the pages before the player takes hold of them: all pass by once, then one after the
    /// other.
    TweenPtr _passingBy, _nextPage;
    TweenPtr _debounce;  ///< of offers that have just come to rest
};

}  // namespace vantrel
