#pragma once

#include <functional>

#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/scroll_rect_extended.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {

/// An avatar or a frame to choose from.
class ProfileChoiceView : public BaseView {
public:
    Ref<Image> _icon;
    Ref<SceneObject> _activeIcon, _lockIcon;

    BOOST_DESCRIBE_CLASS(ProfileChoiceView, (BaseView), (_icon, _activeIcon, _lockIcon), (), ())
};

class EditProfilePopupView : public BasePopupView {
public:
    Ref<Label> _nameTxt;
    Ref<ExtendedButton> _editNameBtn, _saveButton;
    Ref<PooledScrollRect> _avatarGrid, _framesGrid;
    Ref<ScrollRectExtended> _frameRow;

    BOOST_DESCRIBE_CLASS(EditProfilePopupView, (BasePopupView),
                         (_nameTxt, _editNameBtn, _saveButton, _avatarGrid, _framesGrid, _frameRow), (), ())
};

/// Lets the player choose a name, a frame and an avatar. Each choice counts at once.
class EditProfilePopupController : public BasePopupController<EditProfilePopupView> {
public:
    EditProfilePopupController() { DefaultAssetName = "EditProfilePopup"; }

protected:
    void OnViewLoaded() override;

private:
    /// Things to choose from, and the name of the one that is chosen.
    struct Choices {
        std::vector<EditProfileFeature::Choice> all;
        std::string current;

        int CurrentIndex() const;
    };
    void ShowChoices(PooledScrollRect& list, std::shared_ptr<Choices> choices,
                     std::function<void(const std::string&)> choose);
    void OnSaveBtnClick();
};

}  // namespace vantrel
