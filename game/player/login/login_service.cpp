#include "game/player/login/login_service.h"

#include <charconv>

#include "engine/device/device.h"
#include "engine/device/link_value.h"
#include "engine/records/json.h"
#include "framework/attribution/apps_flyer_service.h"
#include "framework/attribution/deep_link_service.h"
#include "framework/client/client.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/client_version_utils.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "framework/net/internet_connection_service.h"
#include "framework/net/network_utils.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/platform/advertising_info.h"
#include "framework/platform/device_service.h"
#include "framework/platform/localization_service.h"
#include "framework/social/facebook_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/firebase_service.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// Players were numbers once. An id of today may begin with one, which is somebody else's.
int LegacyIdOf(const std::string& userId) {
    int number = 0;
    const char* end = userId.data() + userId.size();
    const auto [rest, error] = std::from_chars(userId.data(), end, number);
    return error == std::errc() && rest == end ? number : 0;
}

}  // namespace

LoginService::LoginService(const Device& device, Preferences& preferences, ProtectedStorage& credentials,
                           std::string server)
    : _device(device), _preferences(preferences), _credentials(credentials), _server(std::move(server)) {}

void LoginService::Initialize() {
    Listen(OnLoginComplete, [this](const Result&) { SendAppsFlyerConversionData(); });
    // Where earlier versions kept it, everybody who can read the settings could read it too.
    for (const std::string& old : {LoginDataKey(), std::string("login_data")}) {
        if (!_preferences.Has(old)) continue;
        if (!_credentials.Has(LoginDataKey()) &&
            !_credentials.Keep(LoginDataKey(), _preferences.GetText(old)))
            continue;
        _preferences.Delete(old);
        _preferences.Save();
    }
}

HTTPOptions LoginService::SignedOptions() const {
    // Without the account's key, the next start would be that of a stranger.
    _credentials.TryAgain();
    HTTPOptions options{.requestConfig = GetService<HTTPService>()->GetBasicConfig(),
                        .queryData = {},
                        .priority = RequestPriority::High,
                        .progressCallback = {}};
    options.requestConfig->Headers["Authorization"] = "Bearer " + _loginData.token;
    if (const auto* texts = GetService<LocalizationService>())
        options.requestConfig->Headers["Accept-Language"] = texts->SelectedLanguage();
    options.requestConfig->HttpDataFormat = HTTPDataFormats::MsgPack;
    return options;
}

std::string LoginService::Address(std::string configured) const {
    constexpr std::string_view place = "{server}";
    if (const size_t at = configured.find(place); at != std::string::npos)
        configured.replace(at, place.size(), _server);
    // The token goes with it: nobody on the way may read it.
    if (!NetworkUtils::IsSecure(configured)) {
        Debugger::LogError("insecure URL refused", WithoutSecrets(configured));
        return {};
    }
    return configured;
}

std::string LoginService::LoginDataKey() const {
    return "login_data_" + EnvironmentName(Configs()->Environment());
}

std::optional<LoginData> LoginService::StoredData() const {
    vantrel::LoginData data;
    return FromSaved(_credentials.Read(LoginDataKey()), data) ? std::optional(data) : std::nullopt;
}

std::optional<std::string> LoginService::TryGetSavedUserId() const {
    const auto data = StoredData();
    return data ? std::optional(data->userId) : std::nullopt;
}

bool LoginService::TryGetDeepLinkValue(DeepLinkType deepLinkType, std::string& value) const {
    const auto* links = GetService<DeepLinkService>();
    return links && links->TryGetValueAbout(EnumName(deepLinkType), DeepLinkValue, value);
}

LoginRequest LoginService::GenerateLoginRequest() const {
    LoginRequest request{.type = "afid", .identifier = {}, .session = {}, .inviterId = {}};
    if (const auto* attribution = GetService<AppsFlyerService>())
        request.identifier = attribution->AppsFlyerId();
    if (request.identifier.empty()) request.identifier = NewGuid();
    if (!TryGetDeepLinkValue(DeepLinkType::invite, request.inviterId))
        request.inviterId = Config()._defaultInviterId;
    SessionData& session = request.session;
    session.clientVersion = ClientVersionUtils::Version(_device.ApplicationVersion());
    session.deviceModel = _device.Model();
    session.osType = _device.OsType();
    session.platformType = EnumName(PlatformType::Android);
    if (const auto stored = StoredData()) {
        if (stored->key.empty()) {
            session.legacyUserId = LegacyIdOf(stored->userId);
        } else {
            Debugger::Log("Setting key");
            request.type = "key";
            request.identifier = stored->key;
        }
    }
    if (const auto* user = GetService<FeatureResolver>()->Resolve<UserStateFeature>()->UserStateData()) {
        const UserCurrencyData& owned = user->currencyData;
        session.userLevel = user->currentLevel;
        session.currency = {.coin = static_cast<int>(owned.coins),
                            .flower = static_cast<int>(owned.clovers),
                            .life = static_cast<int>(owned.lives),
                            .crown = 0,
                            .powerup = {.shuffle = static_cast<int>(owned.shufflePowerUps),
                                        .threeOut = static_cast<int>(owned.threeOutPowerUps),
                                        .undo = static_cast<int>(owned.undoPowerUps),
                                        .joker = 0}};
    }
    return request;
}

void LoginService::TrackLogin(EventCategory category) const {
    const LoginMethod method = GetLastLoginMethod();
    const char* name = method == LoginMethod::Guest      ? "guest"
                       : method == LoginMethod::Facebook ? "facebook"
                       : method == LoginMethod::Apple    ? "apple"
                                                         : "";
    const auto* content = Services()->Find<AssetBundlesService>();
    TrackEvent(BIAnalyticsEvent::signin, category,
               {{"signin_method", name}, {"asset_build_id", content ? content->BundleManifestBuildId() : 0}});
}

void LoginService::SendAppsFlyerConversionData() const {
    auto* attribution = GetService<AppsFlyerService>();
    if (!attribution) return;
    attribution->GetAppsFlyerConversionData([](const ResultOf<Value::Map>& origin) {
        if (origin.Success()) TrackEvent(BIAnalyticsEvent::appsflyer_conversion_data, origin.Data);
    });
}

void LoginService::Login(Done onComplete) {
    if (!Services()) return Report(onComplete, Result::Failure("The sign-in is switched off."));
    TrackLogin(EventCategory::intent);
    if (Config()._skipLogin) return OnLoginResponse(Result::Failure("Login is skipped!"), onComplete);
    if (!IsFacebookLogin()) return SendLoginRequest(onComplete);
    _facebookLogin.emplace(*GetService<FacebookService>(), _preferences);
    _facebookLogin->Login([this, onComplete](const Result& result) {
        if (!result.Success()) FriendsNetworkRefused(result);
        SendLoginRequest(onComplete);
    });
}

/// The player plays on as a guest. Members stay members while their network is out of order.
void LoginService::FriendsNetworkRefused(const Result& refusal) {
    Debugger::Log("The friends network has not logged the player in", refusal.ToString());
    if (!refusal.Canceled()) {
        if (_preferences.Has(FacebookLoginProvider::FacebookUserId)) return;
        if (auto* alerts = Services()->Find<SystemAlertsService>())
            alerts->ShowAlertMessage({"Connect with friends",
                                      "The friends network doesn’t answer. Please try again later.", "Got it",
                                      ""});
    }
    // Or every start would ask again.
    SaveLoginMethod(LoginMethod::None);
}

void LoginService::SendLoginRequest(const Done& onComplete) {
    const auto send = [this, onComplete] {
        auto* http = GetService<HTTPService>();
        HTTPOptions options{.requestConfig = http->GetBasicConfig(),
                            .queryData = {},
                            .priority = RequestPriority::High,
                            .progressCallback = {}};
        options.requestConfig->HttpDataFormat = HTTPDataFormats::MsgPack;
        options.requestConfig->PrintError = false;
        http->Post<LoginRequest, std::optional<LoginResponse>>(
            Address(Config()._signInUrl), GenerateLoginRequest(),
            [this, onComplete](const APIResponse<std::optional<LoginResponse>>& response) {
                OnLoginResponse(response, onComplete);
            },
            std::move(options));
    };
    // Who brought the player is found out by the device's identifier, so that is asked for first. Its answer
    // serves nobody here.
    const auto* device = Services()->Find<DeviceService>();
    auto* advertising = device ? device->GetAdvertisingInfo() : nullptr;
    if (!advertising) return send();
    advertising->RequestAdvertisingIdentifierAsync([send](const ResultOf<std::string>&) { send(); });
}

std::string LoginService::LogRefusal(const Result& response) const {
    auto* connection = GetService<InternetConnectionService>();
    const std::string isConnected = connection && connection->IsConnected() ? "True" : "False";
    const auto speed = [connection] {
        return "connection speed: " + std::string(connection ? EnumName(connection->Speed()) : "unknown");
    };
    Debugger::LogError("Failed to log in: ", response.ToString() + " uri " +
                                                 WithoutSecrets(Address(Config()._signInUrl)) +
                                                 " hasInternet: " + isConnected + " " + speed() + " " +
                                                 ToLogText(GenerateLoginRequest()));
    if (!connection) return isConnected;
    connection->CheckConnection([speed](const Result& check) {
        if (check.Failed())
            Debugger::LogError("There is no internet connection! ", check.ToString() + " " + speed());
    });
    return isConnected;
}

void LoginService::OnLoginResponse(const ResultOf<std::optional<LoginResponse>>& response,
                                   const Done& onComplete) {
    if (response.Data) {
        _isOffline = false;
        Debugger::Log("The server answers the sign-in", ToLogText(*response.Data));
    }
    const bool isAccepted =
        response.Success() && response.Data && response.Data->success && !response.Data->token.empty();
    const auto stored = StoredData();
    if (!isAccepted && !(Config()._isOfflineModeAllowed && stored)) {
        _loginData = {};
        const Result failure = Result::Failure("Failed to log in. hasInternet: " + LogRefusal(response));
        TrackLogin(EventCategory::failed);
        OnLoginComplete.Raise(failure);
        return Report(onComplete, failure);
    }
    if (stored) _loginData = *stored;
    if (isAccepted) {
        const LoginResponse& answer = *response.Data;
        _loginData.userId = answer.userId;
        _loginData.token = answer.token;
        _loginData.signupTimestamp = answer.signupTimestamp.Number();
        if (!answer.key.empty()) _loginData.key = answer.key;
        _credentials.Keep(LoginDataKey(), ToJson(_loginData));
    }
    if (auto* analytics = Services()->Find<IAnalyticsService>())
        analytics->Emit(EventName::system_info, EventCategory::completed);
    TrackLogin(EventCategory::completed);
    if (auto* marketing = Services()->Find<MarketingAnalyticsService>())
        marketing->SetUserId(_loginData.userId);
    if (auto* crashes = Services()->Find<FirebaseService>()) crashes->SetCrashlyticsUserId(_loginData.userId);
    OnLoginComplete.Raise(Result());
    Report(onComplete);
}

LoginMethod LoginService::GetLastLoginMethod() const {
    return static_cast<LoginMethod>(
        _preferences.GetInt("LastLoginMethod", static_cast<int>(LoginMethod::None)));
}

void LoginService::SaveLoginMethod(LoginMethod method) {
    _preferences.SetInt("LastLoginMethod", static_cast<int>(method));
    if (method != LoginMethod::Facebook) _preferences.Delete(FacebookLoginProvider::FacebookUserId);
    _preferences.Save();
}

void LoginService::Logout() {
    if (auto* facebook = GetService<FacebookService>()) facebook->Logout();
    ReLogin(LoginMethod::None);
}

void LoginService::ReLogin(LoginMethod method) {
    SaveLoginMethod(method);
    Client::RestartApplication("Re-login as: " + std::string(EnumName(method)));
}

}  // namespace vantrel
