#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class OfferPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _buyButton;
    Ref<Label> _priceText;

    BOOST_DESCRIBE_CLASS(OfferPopupView, (BasePopupView), (_buyButton, _priceText), (), ())
};

/// Shows one product with all that there is to say of it, and sells it.
class OfferPopupController : public BasePopupController<OfferPopupView> {
public:
    OfferPopupController(std::string productId, const NamedView& view) : _productId(std::move(productId)) {
        Use(view);
    }

protected:
    void OnPostLoadAssets(Done callback) override;
    void OnViewLoaded() override;

private:
    void Buy();

    const std::string _productId;
};

}  // namespace vantrel
