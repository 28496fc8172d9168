#pragma once

#include "engine/ui/button.h"
#include "framework/controllers/base_view_controller.h"

namespace vantrel {

class ProfileTutorialView : public BaseView {
public:
    Ref<SceneObject> container;  ///< over the shade
    Ref<Button> shade;

    BOOST_DESCRIBE_CLASS(ProfileTutorialView, (BaseView), (container, shade), (), ())
};

/// Darkens the screen but for the button that opens the player's profile. It ends with a tap anywhere, and
/// makes way as soon as something else wants to be seen.
class ProfileTutorialController : public BaseViewController<ProfileTutorialView> {
public:
    /// `button` is the one that the player can press now; without one there is nothing to explain.
    explicit ProfileTutorialController(SceneObject& button) : _button(button) {
        DefaultAssetName = "ProfileTutorial";
    }

protected:
    void OnViewLoaded() override;

private:
    void Hide();

    const Ref<SceneObject> _button;
    bool _isHiding = false;
};

}  // namespace vantrel
