#pragma once

#include "engine/ui/input_field.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class EditNamePopupView : public BasePopupView {
public:
    Ref<InputField> inputName;
    Ref<ExtendedButton> confirmButton;
    Ref<SceneObject> _placeholder;  ///< "Guest", which is what an empty field stands for
    Ref<SceneObject> _hint;         ///< makes room for a warning

    BOOST_DESCRIBE_CLASS(EditNamePopupView, (BasePopupView), (inputName, confirmButton, _placeholder, _hint),
                         (), ())
};

/// Asks for the player's name, and goes once the server has taken one. The cross comes only when that has
/// failed; the back key closes it at any time.
class EditNamePopupController : public BasePopupController<EditNamePopupView> {
public:
    EditNamePopupController() { DefaultAssetName = "EditNamePopup"; }

protected:
    void OnViewLoaded() override;

private:
    void OnEndEditName();
    void OnConfirmBtnClick();
    void ShowWarning(const std::string& message);

    std::string _name;
    Ref<TooltipController> _warning;
    bool _isPending = false;
};

}  // namespace vantrel
