/*
 * Fills the letter's window with the player's name and address, checks what was written and passes
 * it on to the support feature. Its second controller shows the messages about a wrong entry or
 * the outcome.
 */
#include "game/people/support/contact_us_popup.h"

#include "game/people/profile/edit_profile_feature.h"
#include "game/people/profile/user_name.h"
#include "game/people/support/contact_us_feature.h"
#include "game/people/support/rate_us_popup.h"

namespace vantrel {

void ContactUsPopupController::OnViewLoaded() {
    View()->_nameTxt->SetText(GetFeature<EditProfileFeature>()->GetUserName());
    View()->_emailTxt->SetText(GetFeature<EditProfileFeature>()->GetUserEmail());
    Listen(View()->_sendBtn, [this] { Submit(); });
}

void ContactUsPopupController::Submit() {
    const ContactUsView& view = *View();
    auto* support = GetFeature<ContactUsFeature>();
    // The trimmed address is both checked and sent, so the two cannot differ.
    const std::string email = Trimmed(view._emailTxt->Text());  // keyboards add a blank after a suggestion
    if (!IsEmailAddress(email))
        return support->ShowMessagePopup("Wrong email address", "Email is not valid!\nPlease try again.");
    if (view._descriptionTxt->Text().empty())
        return support->ShowMessagePopup("Description",
                                         "Please provide an extensive description for the issue");
    // Raised only after both checks, because the early returns never reach Answered, which takes
    // it down.
    ShowLoadingScreen();
    // The chosen index picks the server's name for the reason, so both lists need the same order.
    support->Submit({.FullName = view._nameTxt->Text(),
                     .Email = email,
                     .Reason = view._serverReasonOpts.at(view._reasonOpts->Value()),
                     .Body = view._descriptionTxt->Text()},
                    WhileAlive([this](const Result& result) { Answered(result); }));
}

// After a failure the window stays open with its text, and the player can send it again.
void ContactUsPopupController::Answered(const Result& result) {
    HideLoadingScreen();
    if (result.Success()) View()->Close();
}

void ContactUsMessagePopupController::OnViewLoaded() {
    View()->_titleText->Translate(_title);
    View()->_descriptionText->Translate(_description);
}

}  // namespace vantrel
