#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

class UserProfilePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _tooltipBtn;  ///< says who sees name and picture
    Ref<Label> _nameTxt;
    Ref<ExtendedText> _levelTxt, _playSinceTxt;
    Ref<ExtendedButton> editProfileBtn, profileBtn;

    BOOST_DESCRIBE_CLASS(UserProfilePopupView, (BasePopupView),
                         (_tooltipBtn, _nameTxt, _levelTxt, _playSinceTxt, editProfileBtn, profileBtn), (),
                         ())
};

/// Shows players their own profile: name, avatar, level, and since when they play.
class UserProfilePopupController : public BasePopupController<UserProfilePopupView> {
public:
    UserProfilePopupController() { DefaultAssetName = "UserProfilePopup"; }

protected:
    void OnViewLoaded() override;
};

/// Month and year, as "03/2023".
std::string GetPlaySinceDate(double signupTimestamp);

}  // namespace vantrel
