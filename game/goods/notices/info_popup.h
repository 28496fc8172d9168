#pragma once

#include "framework/popups/popup_controller.h"

namespace vantrel {

class EventInfoPopupView : public BasePopupView {
public:
    BOOST_DESCRIBE_CLASS(EventInfoPopupView, (BasePopupView), (), (), ())
};

/// Explains how something goes, in a view that is nothing but words and pictures.
class EventInfoPopupController : public BasePopupController<EventInfoPopupView> {
public:
    explicit EventInfoPopupController(const NamedView& view) { Use(view); }
};

}  // namespace vantrel
