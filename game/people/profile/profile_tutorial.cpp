/*
 * Lays a copy of the profile button over a shade, with a tooltip beside it, and watches in every
 * frame for a reason to leave. A tap on the shade or the copy, the back key, a popup or the loss
 * of the real button all lead to Hide.
 */
#include "game/people/profile/profile_tutorial.h"

#include "engine/input/input.h"
#include "engine/render/draw_groups.h"
#include "framework/flow/mono_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/on_screen.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {

void ProfileTutorialController::OnViewLoaded() {
    // The button was there when the controller was made, but it can be gone by the time the view
    // has loaded.
    if (!_button) return Dispose();
    // A copy of the button, since the others in its row would close the gap.
    SceneObject& button = CopyOnto(*View()->container, *_button);
    Listen(button.Get<ExtendedButton>(), [this] {
        Hide();
        GetFeature<EditProfileFeature>()->ShowProfilePopup();
    });
    Listen(View()->shade, [this] { Hide(); });
    // Popups that are still loading count as well, so the tutorial starts to leave before they
    // appear.
    Listen(GetService<MonoService>()->OnUpdate, [this](float) {
        const auto* popups = GetService<PopupService>();
        const bool isWanted = _button && _button->IsActive();
        const bool wentBack = View()->Engine().input->WentBack();
        if (!isWanted || wentBack || popups->IsActiveAnyPopup() || popups->IsLoadingAnyPopup()) Hide();
    });
    GetService<TooltipService>()->ShowTooltip(
        {.Message = Localized("This is you! Choose a name and a picture."),
         .ItemToAttach = button,
         .Anchor = TooltipAnchor::Right,
         .CloseFlag = TooltipCloseFlag::None});
}

// Called again in each frame while its reason lasts, so only the first call may pass: the exchange
// returns false once and true from then on. Touches are let through at once, while the controller
// itself lasts until Out calls back.
void ProfileTutorialController::Hide() {
    if (std::exchange(_isHiding, true)) return;
    View()->Object().Get<CanvasGroup>()->SetBlocksTouches(false);
    Out(WhileAlive([this] { Dispose(); }));
}

}  // namespace vantrel
