#include "framework/social/facebook_service.h"

#include "engine/records/json.h"
#include "engine/storage/protected_storage.h"
#include "framework/core/debugger.h"
#include "framework/net/http_service.h"
#include "framework/net/network_utils.h"
#include "framework/platform/localization_service.h"

namespace vantrel {

namespace {

constexpr char ACCESS_TOKEN_KEY[] = "facebookAccessToken", UserIdKey[] = "facebookUserId";

std::string NameIn(const Value& person) {
    const Value* name = person.Find("name");
    return std::string(name ? name->Text() : "");
}

}  // namespace

std::string FacebookService::GraphUrl() const {
    std::string url = Config().GraphUrl;
    constexpr std::string_view place = "{social}";
    if (const size_t at = url.find(place); at != std::string::npos) url.replace(at, place.size(), _network);
    if (NetworkUtils::IsSecure(url)) return url;
    Debugger::LogError("[Service][Facebook] insecure URL refused", url);
    return {};
}

std::string FacebookService::CachedAccessToken() const { return _credentials.Read(ACCESS_TOKEN_KEY); }

bool FacebookService::IsLoggedIn() const { return _credentials.Has(ACCESS_TOKEN_KEY); }

std::string FacebookService::fbuid() const { return IsLoggedIn() ? _credentials.Read(UserIdKey) : ""; }

void FacebookService::CacheAccessToken(const SocialAccess& access) {
    _credentials.Keep(UserIdKey, access.UserId);
    _credentials.Keep(ACCESS_TOKEN_KEY, access.Token);
}

void FacebookService::EmitAnalytics(EventCategory category, const char* action, bool alreadyLogged) const {
    auto* analytics = Services() ? Services()->Find<IAnalyticsService>() : nullptr;
    if (analytics)
        analytics->Emit(EventName::fb_sdk_init, category,
                        {{"action", action}, {"already_logged", alreadyLogged}});
}

void FacebookService::InitializeFacebookSDK(Done callback) {
    if (!IsInitialized()) return SdkAnswered(callback);  // designers have switched it off
    _isValidatedAndRefreshed = false;
    EmitAnalytics(EventCategory::intent, "init", Initialized());
    if (Initialized()) {
        Debugger::Log("[Service][Facebook] InitializeFacebookSDK: SDK was already initialized!");
        return SdkAnswered(callback);
    }
    Debugger::Log("[Service][Facebook] Facebook SDK was NOT initialized on the moment client starts! AppId:" +
                  Config().AppID);
    _sdk->Initialize(GraphUrl(), Config().AppID, [this, callback](const Result& result) {
        _isSdkInitialized = result.Success();
        SdkAnswered(callback);
    });
}

void FacebookService::SdkAnswered(const Done& callback) {
    Debugger::Log("[Service][Facebook] initialized callback");
    if (!Initialized()) {
        Debugger::LogError("[Service][Facebook] Couldn't initialize FacebookSDK, disabling manager instance");
        EmitAnalytics(EventCategory::failed, "init", false);
        OnFacebookSDKInitialized.Raise(false);
        return Report(callback, Result::Failure(""));
    }
    ValidateAccessToken(callback);
    OnFacebookSDKInitialized.Raise(true);
    EmitAnalytics(EventCategory::completed, "init", true);
}

void FacebookService::ValidateAccessToken(const Done& callback) {
    if (!Config().ValidateToken || !IsLoggedIn()) return Report(callback);
    Debugger::Log("[Service][Facebook] ValidateAccessToken");
    _sdk->Get("/me", CachedAccessToken(), [this, callback](const ResultOf<Value>& answer) {
        if (answer.Success()) {
            Debugger::Log("[Service][Facebook] OnTokenValidation, ", ToJson(answer.Data));
            return RefreshAccessToken(callback);
        }
        Debugger::LogError("[Service][Facebook] OnTokenValidation failed, ", answer.ToString());
        // It will never be good again: the next sign-in asks the player.
        if (answer.ErrorCode() == ISocialSdk::InvalidToken) Logout();
        Report(callback, Result::Failure(""));
    });
}

void FacebookService::RefreshAccessToken(const Done& callback) {
    Debugger::Log("[Service][Facebook] RefreshAccessToken");
    const std::string token = CachedAccessToken();
    _sdk->Refresh(token, [this, callback, token](const ResultOf<SocialAccess>& access) {
        _isValidatedAndRefreshed = true;
        if (access.Failed()) {
            Debugger::LogError("[Service][Facebook] OnAccessTokenRefreshed Failed, ", access.ToString());
            return Report(callback, Result::Failure(""));
        }
        Debugger::Log("[Service][Facebook] OnAccessTokenRefreshed");
        // Who has logged out meanwhile stays logged out, also when somebody else has logged in.
        if (CachedAccessToken() == token) CacheAccessToken(access.Data);
        Report(callback);
    });
}

void FacebookService::Login(Done onTokenReceived, std::vector<std::string> permissions) {
    permissions.insert(permissions.end(), {"user_friends", "public_profile", "email"});
    EmitAnalytics(EventCategory::intent, "login", IsLoggedIn());
    Debugger::Log("[Service][Facebook] LOGIN with read permissions");
    _sdk->Login(permissions, [this, onTokenReceived](const ResultOf<SocialAccess>& access) {
        if (access.Success()) {
            CacheAccessToken(access.Data);
            Debugger::Log("[Service][Facebook] Login success", access.Data.UserId);
        } else if (access.Canceled()) {
            Debugger::Log("[Service][Facebook] Login canceled by user");
        } else {
            Debugger::LogError("[Service][Facebook] Login Facebook error", access.ToString());
        }
        EmitAnalytics(access.Success() ? EventCategory::completed : EventCategory::failed, "login",
                      IsLoggedIn());
        Report(onTokenReceived, access);
    });
}

void FacebookService::Logout() {
    Debugger::Log("[Service][Facebook] IsLogged in", IsLoggedIn() ? "True" : "False");
    if (!IsLoggedIn()) return;
    Debugger::Log("[Service][Facebook] LOGOUT");
    _credentials.Forget(ACCESS_TOKEN_KEY);
    _credentials.Forget(UserIdKey);
    _cachedUsername.reset();
    _cachedFriendsList.reset();
}

void FacebookService::GetUsername(const OnName& onUsernameReady, bool useCache) {
    if (useCache && _cachedUsername) return onUsernameReady(_cachedUsername);
    _sdk->Get("/me?fields=name", CachedAccessToken(), [this, onUsernameReady](const ResultOf<Value>& answer) {
        if (answer.Failed()) {
            Debugger::LogError("[Service][Facebook] Error getting username", answer.ToString());
            return onUsernameReady(std::nullopt);
        }
        _cachedUsername = NameIn(answer.Data);
        onUsernameReady(_cachedUsername);
    });
}

void FacebookService::GetFriendsPlayingThisGame(const OnNames& onFriendsListReady, bool useCache) {
    if (useCache && _cachedFriendsList) return onFriendsListReady(_cachedFriendsList);
    Debugger::Log("[Service][Facebook] Friends list");
    _sdk->Get("/me/friends", CachedAccessToken(), [this, onFriendsListReady](const ResultOf<Value>& answer) {
        if (answer.Failed()) {
            Debugger::LogError("[Service][Facebook] Error getting friends list", answer.ToString());
            return onFriendsListReady(std::nullopt);
        }
        std::vector<std::string> names;
        const Value* friends = answer.Data.Find("data");
        for (const Value& person :
             friends && friends->As<Value::List>() ? *friends->As<Value::List>() : Value::List())
            names.push_back(NameIn(person));
        _cachedFriendsList = std::move(names);
        onFriendsListReady(_cachedFriendsList);
    });
}

void FacebookService::GetProfilePicture(const std::string& userId,
                                        FacebookProfilePictureResolution resolution,
                                        const ProfilePictures::OnPicture& onComplete) {
    if (auto* http = GetService<HTTPService>())
        _pictures.Get(*http, GraphUrl(), userId, resolution, onComplete);
}

void FacebookService::Share(const std::string& contentURL, const std::string& title,
                            const std::string& description, const std::string& previewPhotoURL,
                            const ISocialSdk::OnAnswer& callback) {
    if (!IsShareEnabled()) return;
    if (auto* analytics = Services() ? Services()->Find<IAnalyticsService>() : nullptr) {
        analytics->Emit(
            EventName::fb_share, EventCategory::completed,
            {{"story_link", contentURL}, {"story_title", title}, {"story_description", description}});
    }
    Debugger::Log("[Service][Facebook] Share");
    _sdk->Ask("share",
              Value::Map{{"link", contentURL},
                         {"title", title},
                         {"description", description},
                         {"picture", previewPhotoURL}},
              CachedAccessToken(), callback);
}

void FacebookService::FacebookGameRequest(const std::string& message, const std::string& title,
                                          const ISocialSdk::OnAnswer& onComplete) {
    Debugger::Log("[Service][Facebook] App request");
    _sdk->Ask("apprequests", Value::Map{{"message", message}, {"title", title}}, CachedAccessToken(),
              onComplete);
}

void FacebookService::Purchase(const std::string& productId, const std::string& requestId,
                               const ISocialSdk::OnAnswer& onComplete) {
    const std::string productUrl = FormatVariables(Config().ProductUrl, {{"0", productId}});
    Debugger::Log("[Service][Facebook] Pay",
                  "productId " + productId + " requestId " + requestId + " productUrl " + productUrl);
    _sdk->Ask(
        "pay",
        Value::Map{
            {"product", productUrl}, {"action", "purchaseitem"}, {"quantity", 1}, {"request_id", requestId}},
        CachedAccessToken(), onComplete);
}

void FacebookService::Dispose() {
    _pictures.Clear();
    _cachedFriendsList.reset();
    BaseService::Dispose();
}

}  // namespace vantrel
