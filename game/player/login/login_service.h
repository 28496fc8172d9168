#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/storage/preferences.h"
#include "engine/storage/protected_storage.h"
#include "framework/analytics/analytics_events.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"
#include "framework/net/http_service.h"
#include "game/player/login/facebook_login_provider.h"
#include "game/player/login/login_records.h"

namespace vantrel {

class Device;

/// The reasons for which a link can open the game.
enum class DeepLinkType { freebie = 0, invite = 1 };
BOOST_DESCRIBE_ENUM(DeepLinkType, freebie, invite)

struct LoginServiceConfig : BaseServiceConfig {
    bool _isOfflineModeAllowed = true;
    bool _skipLogin = false;
    std::string _defaultInviterId;
    std::string _timeServer;  ///< its name; asked unless the game's server tells the time itself
    /// The addresses of the game's servers. "{server}" in one is the server that this run talks to.
    std::string _signInUrl, _featuresUrl, serverConfigUrl, _usersUrl, _leaderboardUrl, _supportUrl,
        _analyticsUrl, _mailboxUrl, _engagementKeysUrl;
};
BOOST_DESCRIBE_STRUCT(LoginServiceConfig, (BaseServiceConfig),
                      (_isOfflineModeAllowed, _skipLogin, _defaultInviterId, _timeServer, _signInUrl,
                       _featuresUrl, serverConfigUrl, _usersUrl, _leaderboardUrl, _supportUrl, _analyticsUrl,
                       _mailboxUrl, _engagementKeysUrl))

/// Signs the player in and keeps what the server answers: who they are, and the token that all other requests
/// carry.
///
/// Whoever has played before can go on without the server, where that is allowed.
class LoginService : public ConfiguredService<LoginServiceConfig> {
public:
    LoginService(const Device& device, Preferences& preferences, ProtectedStorage& credentials,
                 std::string server);

    /// Raised after every attempt to sign in, before its caller hears of it.
    Event<const Result&> OnLoginComplete;
    void Login(Done onComplete);

    const vantrel::LoginData& LoginData() const { return _loginData; }
    /// Whether the server has yet to answer in this run.
    bool IsOffline() const { return _isOffline; }
    /// The id of the player of an earlier run, none without one.
    std::optional<std::string> TryGetSavedUserId() const;

    /// What the link that opened the game brings, when it is one of that type.
    bool TryGetDeepLinkValue(DeepLinkType deepLinkType, std::string& value) const;

    /// An address with the server that this run talks to; empty for one that would carry the token
    /// unencrypted.
    std::string Address(std::string configured) const;
    std::string FeaturesUrl() const { return Address(Config()._featuresUrl); }
    std::string ServerConfigUrl() const { return Address(Config().serverConfigUrl); }
    std::string UsersUrl() const { return Address(Config()._usersUrl); }
    std::string LeaderboardUrl() const { return Address(Config()._leaderboardUrl); }
    std::string SupportUrl() const { return Address(Config()._supportUrl); }
    std::string MailboxUrl() const { return Address(Config()._mailboxUrl); }
    std::string EngagementKeysUrl() const { return Address(Config()._engagementKeysUrl); }
    std::string AnalyticsUrl() const { return Address(Config()._analyticsUrl); }
    const std::string& TimeServer() const { return Config()._timeServer; }

    /// What a request needs to go out in the player's name.
    HTTPOptions SignedOptions() const;

    LoginMethod GetLastLoginMethod() const;
    bool IsFacebookLogin() const { return GetLastLoginMethod() == LoginMethod::Facebook; }
    /// Starts the game anew, to sign in that way.
    void ReLogin(LoginMethod method);
    /// Logs the player out, of the friends network too: whoever comes next is asked who they are.
    void Logout();
    /// Whoever starts the game next is somebody new to the server.
    void ForgetPlayer() { _credentials.Forget(LoginDataKey()); }

protected:
    void Initialize() override;

private:
    std::string LoginDataKey() const;
    std::optional<vantrel::LoginData> StoredData() const;
    LoginRequest GenerateLoginRequest() const;
    void SaveLoginMethod(LoginMethod method);
    void TrackLogin(EventCategory category) const;
    void SendAppsFlyerConversionData() const;
    void FriendsNetworkRefused(const Result& refusal);
    void SendLoginRequest(const Done& onComplete);
    /// Says all that helps to find out why. Gives back whether there was a network, "True" or "False".
    std::string LogRefusal(const Result& response) const;
    void OnLoginResponse(const ResultOf<std::optional<LoginResponse>>& response, const Done& onComplete);

    const Device& _device;
    Preferences& _preferences;
    ProtectedStorage& _credentials;
    const std::string _server;
    std::optional<FacebookLoginProvider> _facebookLogin;
    vantrel::LoginData _loginData;
    bool _isOffline = true;
};

}  // namespace vantrel
