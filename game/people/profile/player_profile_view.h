#pragma once

#include "engine/ui/image.h"
#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// The player's avatar in its frame, wherever it is shown. Where it can be pressed, it opens the profile.
class PlayerProfileView : public BaseView {
public:
    Ref<Image> _avatar, _frame;
    Ref<ExtendedButton> _button;
    Ref<SceneObject> _notification;  ///< until the player has changed something

    BaseController* CreateController(BaseController& parent) override;

    static constexpr FieldNote fieldNotes[] = {{"_button", MayBeUnset}, {"_notification", MayBeUnset}};
    BOOST_DESCRIBE_CLASS(PlayerProfileView, (BaseView), (_avatar, _frame, _button, _notification), (), ())
};

class PlayerProfileController : public SubController<PlayerProfileView> {
protected:
    void OnViewLoaded() override;

private:
    void Refresh();
};

}  // namespace vantrel
