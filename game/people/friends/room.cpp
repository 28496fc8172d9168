#include "game/people/wing.h"

#include "framework/client/parts.h"
#include "game/people/friends/invite_friends_feature.h"
#include "game/people/friends/invite_friends_popup.h"

namespace vantrel {

void OpenFriends(Parts& parts) {
    parts.AddFeature<InviteFriendsFeature>(45);
    parts.AddComponents<InviteFriendListItem, InviteFriendsPopup, InviteFriendsLobbyIcon>();
}

}  // namespace vantrel
