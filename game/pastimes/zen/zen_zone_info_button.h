#pragma once

#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// In the header of the calm boards: what they are about.
class ZenZoneInfoButtonView : public BaseView {
public:
    Ref<ExtendedButton> _zenZoneInfoButton;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(ZenZoneInfoButtonView, (BaseView), (_zenZoneInfoButton), (), ())
};

class ZenZoneInfoButtonController : public BaseViewController<ZenZoneInfoButtonView> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}
};

}  // namespace vantrel
