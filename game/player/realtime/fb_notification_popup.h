#pragma once

#include "engine/text/label.h"
#include "framework/popups/popup_controller.h"

namespace vantrel {

class FBNotificationPopupView : public BasePopupView {
public:
    Ref<Label> titleTxt, descTxt;

    BOOST_DESCRIBE_CLASS(FBNotificationPopupView, (BasePopupView), (titleTxt, descTxt), (), ())
};

/// A title and a text in the server's own words.
class FBNotificationPopupController : public BasePopupController<FBNotificationPopupView> {
public:
    FBNotificationPopupController(std::string title, std::string desc)
        : _title(std::move(title)), _description(std::move(desc)) {
        DefaultAssetName = "FBNotificationPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const std::string _title, _description;
};

}  // namespace vantrel
