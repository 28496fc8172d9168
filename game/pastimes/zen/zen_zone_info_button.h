#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// The button over the board of the zen zone that says what it is about.
class ZenZoneInfoButtonView : public BaseView {
public:
    Ref<ExtendedButton> _zenZoneInfoButton;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(ZenZoneInfoButtonView, (BaseView), (_zenZoneInfoButton), (), ())
};

class ZenZoneInfoButtonController : public SubController<ZenZoneInfoButtonView> {
protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
