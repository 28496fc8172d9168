#pragma once

#include "framework/controllers/base_view_controller.h"

namespace vantrel {

class ProfileTutorialView : public BaseView {
public:
    Ref<SceneObject> container;  ///< over the shade

    BOOST_DESCRIBE_CLASS(ProfileTutorialView, (BaseView), (container), (), ())
};

/// Darkens the screen but for the button that opens the player's profile, and ends when that is pressed.
class ProfileTutorialController : public BaseViewController<ProfileTutorialView> {
public:
    ProfileTutorialController() { DefaultAssetName = "ProfileTutorial"; }

    void Hide();

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
