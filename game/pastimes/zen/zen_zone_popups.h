#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/goods/notices/pastime_icon.h"

namespace vantrel {

class ZenZoneOverPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _againButton, _watchAdButton, _homeButton;

    BOOST_DESCRIBE_CLASS(ZenZoneOverPopupView, (BasePopupView), (_againButton, _watchAdButton, _homeButton),
                         (), ())
};

class ZenZoneOverPopupController : public BasePopupController<ZenZoneOverPopupView> {
public:
    ZenZoneOverPopupController() { DefaultAssetName = "ZenZoneOverPopup"; }

protected:
    void OnViewLoaded() override;
};

class ZenZoneIconView : public PastimeIconView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(ZenZoneIconView, (PastimeIconView), (), (), ())
};

}  // namespace vantrel
