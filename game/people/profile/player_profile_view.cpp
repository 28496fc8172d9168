/*
 * Draws the player's avatar and frame, and draws both again whenever the feature reports a change
 * of either. Button and notification mark are optional, and their listeners are added only where
 * the view has them.
 */
#include "game/people/profile/player_profile_view.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "game/people/profile/edit_name_popup.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/profile/edit_profile_popup.h"
#include "game/people/profile/user_profile_popup.h"

namespace vantrel {

BaseController* PlayerProfileView::CreateController(BaseController& parent) {
    return &parent.CreateOver<PlayerProfileController>(*this);
}

void PlayerProfileController::OnViewLoaded() {
    auto* profile = GetFeature<EditProfileFeature>();
    Listen(profile->OnAvatarChanged, [this] { Refresh(); });
    Listen(profile->OnFrameChanged, [this] { Refresh(); });
    if (View()->_button) {
        Listen(View()->_button, [profile] { profile->ShowProfilePopup(); });
        // The event passes its reference along, and this view puts itself in. If several views
        // with a button listen, a later answer replaces an earlier one.
        Listen(profile->OnProfileTutorialShown,
               [this](Ref<SceneObject>& button) { button = View()->Object(); });
    }
    // The record is asked only once; after that, the event hides the mark as soon as the editing
    // popup is shown.
    if (View()->_notification) {
        View()->_notification->SetActive(!profile->HasEditedProfile());
        Listen(profile->OnEditProfilePopupShown, [this] { View()->_notification->SetActive(false); });
    }
    Refresh();
}

void PlayerProfileController::Refresh() {
    const auto* profile = GetFeature<EditProfileFeature>();
    AssetSource& assets = *View()->Engine().assets;
    View()->_avatar->SetSprite(assets.FindSprite(profile->GetUserAvatar()));
    View()->_frame->SetSprite(assets.FindSprite(profile->GetAvatarFrame()));
}

}  // namespace vantrel
