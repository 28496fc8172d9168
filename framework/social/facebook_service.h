#pragma once

#include <optional>

#include "engine/base/event.h"
#include "framework/analytics/analytics_events.h"
#include "framework/core/base_service.h"
#include "framework/social/profile_pictures.h"
#include "framework/social/social_sdk.h"

namespace vantrel {

class ProtectedStorage;

struct FacebookConfig : BaseServiceConfig {
    std::string AppID;
    std::string GraphUrl;  ///< "{social}" is the network that this run talks to
    bool ValidateToken = true;
    bool IsShareEnabled = false;
    std::string ProductUrl;  ///< "{0}" is the product
};
BOOST_DESCRIBE_STRUCT(FacebookConfig, (BaseServiceConfig),
                      (AppID, GraphUrl, ValidateToken, IsShareEnabled, ProductUrl))

/// The player among their friends: logs them in to the network, and knows their name, their friends and
/// faces.
///
/// The token lies in the protected storage and nowhere else, so a player stays logged in from run to run.
/// Nothing is asked of the network before somebody initialises it: whoever plays as a guest never meets it.
class FacebookService : public ConfiguredService<FacebookConfig> {
public:
    FacebookService(std::unique_ptr<ISocialSdk> sdk, ProtectedStorage& credentials, std::string network)
        : _sdk(std::move(sdk)), _credentials(credentials), _network(std::move(network)) {}

    /// Raised when the network has started, or could not. The token has yet to be checked then.
    Event<bool> OnFacebookSDKInitialized;

    /// Starts the network. Reports once the token of an earlier run is checked and renewed.
    void InitializeFacebookSDK(Done callback = {});
    bool Initialized() const { return _isSdkInitialized; }
    bool ValidatedAndRefreshed() const { return _isValidatedAndRefreshed; }

    /// Lets the player log in. The usual permissions come along with those that are given.
    void Login(Done onTokenReceived, std::vector<std::string> permissions = {});
    void Logout();
    bool IsLoggedIn() const;
    /// The player's id in the network, empty for a guest.
    std::string fbuid() const;

    using OnName = std::function<void(const std::optional<std::string>&)>;
    using OnNames = std::function<void(const std::optional<std::vector<std::string>>&)>;
    void GetUsername(const OnName& onUsernameReady, bool useCache);
    void GetFriendsPlayingThisGame(const OnNames& onFriendsListReady, bool useCache);
    void GetProfilePicture(const std::string& userId, FacebookProfilePictureResolution resolution,
                           const ProfilePictures::OnPicture& onComplete);
    ProfilePictures::FacePtr GetAnyCachedProfilePicture(const std::string& userId) const {
        return _pictures.FindAny(userId);
    }

    bool IsShareEnabled() const { return Config().IsShareEnabled; }
    /// Lets the player share an address. Never reports when sharing is switched off.
    void Share(const std::string& contentURL, const std::string& title, const std::string& description,
               const std::string& previewPhotoURL, const ISocialSdk::OnAnswer& callback);
    /// Sends an invitation to friends whom the player chooses.
    void FacebookGameRequest(const std::string& message, const std::string& title,
                             const ISocialSdk::OnAnswer& onComplete);
    /// Lets the player pay, in builds that are played on the network's own site.
    void Purchase(const std::string& productId, const std::string& requestId,
                  const ISocialSdk::OnAnswer& onComplete);

    void Dispose() override;

private:
    std::string GraphUrl() const;
    std::string CachedAccessToken() const;
    void CacheAccessToken(const SocialAccess& access);
    void SdkAnswered(const Done& callback);
    void ValidateAccessToken(const Done& callback);
    void RefreshAccessToken(const Done& callback);
    void EmitAnalytics(EventCategory category, const char* action, bool alreadyLogged) const;

    const std::unique_ptr<ISocialSdk> _sdk;
    ProtectedStorage& _credentials;
    const std::string _network;
    bool _isSdkInitialized = false, _isValidatedAndRefreshed = false;
    std::optional<std::string> _cachedUsername;
    std::optional<std::vector<std::string>> _cachedFriendsList;
    ProfilePictures _pictures;
};

}  // namespace vantrel
