#pragma once

#include "engine/base/event.h"
#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"

namespace vantrel {

struct InviteFriendsFeatureConfig : BaseFeatureConfig {
    /// The player's id follows it. Whoever opens the game with that link is the player's guest.
    std::string _inviteLink = "vantrel://invite?deep_link_value=";
};
BOOST_DESCRIBE_STRUCT(InviteFriendsFeatureConfig, (BaseFeatureConfig), (_inviteLink))

/// Puts an invitation into the player's clipboard, to be pasted wherever their friends read it.
class InviteFriendsFeature : public BaseFeature {
public:
    Event<> OnInvited;

    void Invite();
};

}  // namespace vantrel
