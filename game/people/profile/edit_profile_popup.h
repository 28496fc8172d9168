#pragma once

#include <functional>

#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {

/// An avatar or a frame in a list of such.
class ProfileChoiceView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<Image> _icon;
    Ref<SceneObject> _activeIcon, _lockIcon;

    BOOST_DESCRIBE_CLASS(ProfileChoiceView, (BaseView), (_button, _icon, _activeIcon, _lockIcon), (), ())
};

class EditProfilePopupView : public BasePopupView {
public:
    Ref<Label> _nameTxt;
    Ref<ExtendedButton> _editNameBtn, _saveButton;
    Ref<ProfileChoiceView> _avatarPrefab, _avatarFramePrefab;  ///< copied for each

    BOOST_DESCRIBE_CLASS(EditProfilePopupView, (BasePopupView),
                         (_nameTxt, _editNameBtn, _saveButton, _avatarPrefab, _avatarFramePrefab), (), ())
};

/// Name, frame and avatar to choose. Each choice counts at once.
class EditProfilePopupController : public BasePopupController<EditProfilePopupView> {
public:
    EditProfilePopupController() { DefaultAssetName = "EditProfilePopup"; }

protected:
    void OnViewLoaded() override;

private:
    /// Copies the first view for each choice; `current` is the name of the one that is chosen.
    void ShowChoices(ProfileChoiceView& first, const std::vector<EditProfileFeature::Choice>& choices,
                     const std::string& current, std::function<void(const std::string&)> choose);
    void OnSaveBtnClick();
};

}  // namespace vantrel
