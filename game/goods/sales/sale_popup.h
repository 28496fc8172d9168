#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/goods/shop/offer_popup.h"

namespace vantrel {

class BaseSaleFeature;

class SalePopupView : public OfferPopupView {
public:
    Ref<PackageViewV2> _package;
    Ref<TimerTextMesh> _timer;
    Ref<ExtendedText> _limitText;
    Ref<SceneObject> _extra;  ///< what comes with the first purchase only

    BOOST_DESCRIBE_CLASS(SalePopupView, (OfferPopupView), (_package, _timer, _limitText, _extra), (), ())
};

/// Offers what is for sale, until it is bought or the sale is over.
class SalePopupController : public OfferPopupController {
public:
    explicit SalePopupController(BaseSaleFeature& sale);

protected:
    void OnPostLoadAssets(Done callback) override;
    void OnViewLoaded() override;

private:
    BaseSaleFeature& _saleFeature;
};

/// The sales' button in the lobby: leads to all that run, and says how long the first one does.
class SalesLobbyButtonView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<TimerTextMesh> _timerText;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(SalesLobbyButtonView, (BaseView), (_button, _timerText), (), ())
};

class SalesLobbyButtonController : public SubController<SalesLobbyButtonView> {
protected:
    void OnViewLoaded() override;

private:
    void UpdateState();
};

}  // namespace vantrel
