#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class EventInfoPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> closeBtn;

    BOOST_DESCRIBE_CLASS(EventInfoPopupView, (BasePopupView), (closeBtn), (), ())
};

/// Explains how something goes, in a view that is nothing but words and pictures.
class EventInfoPopupController : public BasePopupController<EventInfoPopupView> {
public:
    explicit EventInfoPopupController(std::string view) { DefaultAssetName = std::move(view); }

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
