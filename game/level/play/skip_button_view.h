#pragma once

#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// For testers: counts the board as cleared. There is none in production, nor where the preference
/// "display_skip_button" is 0.
class SkipButtonView : public BaseView {
public:
    Ref<ExtendedButton> _skipButton;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(SkipButtonView, (BaseView), (_skipButton), (), ())
};

class SkipButtonController : public BaseViewController<SkipButtonView> {
protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
