#pragma once

#include "framework/popups/popup_controller.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

class ZenZoneInfoPopupView : public BasePopupView {
public:
    Ref<PackageViewV2> _packageView;

    BOOST_DESCRIBE_CLASS(ZenZoneInfoPopupView, (BasePopupView), (_packageView), (), ())
};

/// Explains the board, and shows what clearing it brings.
class ZenZoneInfoPopupController : public BasePopupController<ZenZoneInfoPopupView> {
public:
    ZenZoneInfoPopupController() { DefaultAssetName = "ZenZoneInfoPopup"; }

protected:
    void OnViewLoaded() override;
};

class ZenZoneIconView : public PastimeIconView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(ZenZoneIconView, (PastimeIconView), (), (), ())
};

}  // namespace vantrel
