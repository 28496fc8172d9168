#pragma once

#include "engine/base/event.h"
#include "framework/core/result.h"

namespace vantrel {

class FacebookService;
class Preferences;

/// The friends network's part in a sign-in. To the game's own server, its members are players like all
/// others: whatever the network says, the sign-in goes on.
class FacebookLoginProvider {
public:
    FacebookLoginProvider(FacebookService& facebook, Preferences& preferences)
        : _facebook(facebook), _preferences(preferences) {}

    /// Starts the network if need be, and asks the player unless they are logged in.
    void Login(Done onComplete);
    /// The name under which the preferences keep who the player is there, once they have been logged in.
    static constexpr char FacebookUserId[] = "LoginFacebookUserId";

private:
    void Initialized(bool hasWorked, const Done& onComplete);

    FacebookService& _facebook;
    Preferences& _preferences;
    Subscription _initialized;
};

}  // namespace vantrel
