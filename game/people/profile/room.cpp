/*
 * Registers the profile's feature and the views that belong to it with the given parts. A further
 * view of the profile needs its place in the same list.
 */
#include "game/people/wing.h"

#include "framework/client/parts.h"
#include "game/people/profile/edit_name_popup.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/profile/edit_profile_popup.h"
#include "game/people/profile/player_profile_view.h"
#include "game/people/profile/profile_tutorial.h"
#include "game/people/profile/user_profile_popup.h"

namespace vantrel {

void OpenProfile(Parts& parts) {
    parts.AddFeature<EditProfileFeature>(5);
    parts.AddComponents<PlayerProfileView, UserProfilePopupView, EditNamePopupView, ProfileChoiceView,
                        EditProfilePopupView, ProfileTutorialView>();
}

}  // namespace vantrel
