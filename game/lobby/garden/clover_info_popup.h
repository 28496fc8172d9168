/*
 * Declares a popup with a message, a level label and a play button.
 */
#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class CloverInfoPopupView : public BasePopupView {
public:
    Ref<Label> _messageTxt, _levelTxt;
    Ref<ExtendedButton> _playBtn;

    // Reflection sees just the members listed here, so a new field must be added to the list as
    // well.
    BOOST_DESCRIBE_CLASS(CloverInfoPopupView, (BasePopupView), (_messageTxt, _levelTxt, _playBtn), (), ())
};

/// Says where clovers come from, and leads there.
class CloverInfoPopupController : public BasePopupController<CloverInfoPopupView> {
public:
    // Set on construction, so the name is known before the view is loaded.
    CloverInfoPopupController() { DefaultAssetName = "CloverInfoPopup"; }

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
