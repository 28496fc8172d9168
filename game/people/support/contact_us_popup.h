#pragma once

#include "engine/ui/input_field.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/dropdown.h"

namespace vantrel {

class ContactUsView : public BasePopupView {
public:
    Ref<Label> _nameTxt;
    Ref<InputField> _emailTxt, _descriptionTxt;
    Ref<Dropdown> _reasonOpts;
    std::vector<std::string> _serverReasonOpts;  ///< what the support calls them, in the same order
    Ref<ExtendedButton> _sendBtn;

    BOOST_DESCRIBE_CLASS(ContactUsView, (BasePopupView),
                         (_nameTxt, _emailTxt, _descriptionTxt, _reasonOpts, _serverReasonOpts, _sendBtn), (),
                         ())
};

/// Lets the player write to the support. It stays open, with all that was typed, until the letter has
/// arrived.
class ContactUsPopupController : public BasePopupController<ContactUsView> {
public:
    ContactUsPopupController() { DefaultAssetName = "ContactUsPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void Submit();
    void Answered(const Result& result);
};

class ContactUsMessageView : public BasePopupView {
public:
    Ref<ExtendedText> _titleText, _descriptionText;

    BOOST_DESCRIBE_CLASS(ContactUsMessageView, (BasePopupView), (_titleText, _descriptionText), (), ())
};

class ContactUsMessagePopupController : public BasePopupController<ContactUsMessageView> {
public:
    ContactUsMessagePopupController(std::string title, std::string description)
        : _title(std::move(title)), _description(std::move(description)) {
        DefaultAssetName = "ContactUsMessagePopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const std::string _title, _description;
};

}  // namespace vantrel
