#include "game/people/profile/profile_tutorial.h"

#include "framework/overlays/tooltip_service.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/on_screen.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {

void ProfileTutorialController::OnViewLoaded() {
    auto* profile = GetFeature<EditProfileFeature>();
    Ref<SceneObject> original;
    profile->OnProfileTutorialShown.Raise(original);
    if (!original) return Dispose();
    // The button itself stays where it is, in a row with others that would close the gap.
    SceneObject& button = CopyOnto(*View()->container, *original);
    Listen(button.Get<ExtendedButton>(), [this, profile] {
        Hide();
        profile->ShowProfilePopup();
    });
    GetService<TooltipService>()->ShowTooltip(
        {.Message = Localized("This is you! Choose a name and a picture."),
         .ItemToAttach = button,
         .Anchor = TooltipAnchor::Right,
         .CloseFlag = TooltipCloseFlag::None});
}

void ProfileTutorialController::Hide() {
    Out(WhileAlive([this] { Dispose(); }));
}

}  // namespace vantrel
