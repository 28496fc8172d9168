#include "game/people/profile/edit_name_popup.h"

#include "framework/social/facebook_service.h"
#include "framework/ui/localized_text.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/profile/user_name.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr size_t ShortestName = 3;
constexpr char InvalidCharacters[] = "Your name includes invalid characters!";

}  // namespace

void EditNamePopupController::OnViewLoaded() {
    InputField& input = *View()->inputName;
    View()->_closeButton->Object().SetActive(false);
    Listen(input.OnValueChanged, [this](const std::string&) { OnEndEditName(); });
    Listen(input.OnSubmit, [this](const std::string&) { OnConfirmBtnClick(); });
    Listen(View()->confirmButton, [this] { OnConfirmBtnClick(); });
    const std::string& saved = GetFeature<UserStateFeature>()->UserStateData()->userName;
    input.SetText(saved == Localized("Guest") ? "" : saved);
    OnEndEditName();
    input.Focus();
    // Friends already know the player by a name.
    auto* facebook = GetService<FacebookService>();
    if (!facebook || !facebook->Initialized() || !facebook->IsLoggedIn()) return;
    facebook->GetUsername(WhileAlive([&input](const std::optional<std::string>& name) {
                              if (name && input.Text().empty() && IsNameValid(*name)) input.SetText(*name);
                          }),
                          true);
}

void EditNamePopupController::OnEndEditName() {
    const std::string& text = View()->inputName->Text();
    View()->_placeholder->SetActive(text.empty());
    _name = text.empty() ? Localized("Guest") : Trimmed(text);
    if (!IsNameValid(text) && LengthOf(text) >= ShortestName && !_warning) ShowWarning(InvalidCharacters);
}

void EditNamePopupController::OnConfirmBtnClick() {
    if (_isPending) return;
    if (LengthOf(_name) < ShortestName) return ShowWarning("Your name should be at least 3 characters long");
    if (!IsNameValid(_name)) return ShowWarning(InvalidCharacters);
    _isPending = true;
    ShowLoadingScreen();
    auto* profile = GetFeature<EditProfileFeature>();
    profile->SetUserName(_name, WhileAlive([this, profile](const UpdateOwnProfileResponse* response) {
                             _isPending = false;
                             HideLoadingScreen();
                             if (response && response->success) {
                                 // A new player goes on to the avatars.
                                 if (profile->IsFirstTime(EditProfileFeature::EditProfilePopupShown))
                                     Closed = [profile] { profile->ShowEditProfilePopup(); };
                                 return View()->Close();
                             }
                             View()->_closeButton->Object().SetActive(true);
                             const bool isRefused =
                                 response && response->errorCode != UpdateOwnProfileErrorCodes::None;
                             ShowWarning(isRefused ? "Invalid Display Name" : "No internet connection");
                         }));
}

void EditNamePopupController::ShowWarning(const std::string& message) {
    if (_warning) _warning->Hide();
    View()->_hint->SetActive(false);
    View()->inputName->Focus();  // to mend it
    _warning = GetService<TooltipService>()->ShowTooltip({.Message = Localized(message),
                                                          .ItemToAttach = View()->inputName->Object(),
                                                          .CloseFlag = TooltipCloseFlag::ClickOrDelay,
                                                          .CloseDelay = 3,
                                                          .Closed = WhileAlive([this] {
                                                              const bool isLast =
                                                                  !_warning || _warning->IsDisposed();
                                                              View()->_hint->SetActive(isLast);
                                                          })});
}

}  // namespace vantrel
