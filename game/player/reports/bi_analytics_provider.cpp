#include "game/player/reports/bi_analytics_provider.h"

#include <map>

#include "engine/storage/preferences.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

struct BIRequest {
    Value::List events;
};
BOOST_DESCRIBE_STRUCT(BIRequest, (), (events))

Value IsInfinite(UnixMs expireTime) { return DateTimeUtils::SecondsLeft(expireTime) > 1; }

/// None under a key that is not about the record.
Value GetRecordMember(const UserStateData& record, std::string_view key) {
    using Read = Value (*)(const UserStateData&);
    static const std::map<std::string_view, Read> members = {
        {"user_level", [](const UserStateData& user) { return Value(user.currentLevel); }},
        {"current_scene",
         [](const UserStateData& user) {
             return user.scenes.empty() ? Value(-1) : Value(user.scenes.back().sceneId);
         }},
        {"currency_coin", [](const UserStateData& user) { return Value(user.currencyData.coins); }},
        {"currency_clover", [](const UserStateData& user) { return Value(user.currencyData.clovers); }},
        {"currency_crown", [](const UserStateData& user) { return Value(user.currencyData.crowns); }},
        {"currency_life", [](const UserStateData& user) { return Value(user.currencyData.lives); }},
        {"currency_undo", [](const UserStateData& user) { return Value(user.currencyData.undoPowerUps); }},
        {"currency_shuffle",
         [](const UserStateData& user) { return Value(user.currencyData.shufflePowerUps); }},
        {"currency_three_out",
         [](const UserStateData& user) { return Value(user.currencyData.threeOutPowerUps); }},
        {"currency_joker", [](const UserStateData& user) { return Value(user.currencyData.jokerPowerUps); }},
        {"is_infinite_life",
         [](const UserStateData& user) { return IsInfinite(user.infiniteLivesExpireTime); }},
        {"is_infinite_undo",
         [](const UserStateData& user) { return IsInfinite(user.currencyData.infiniteUndoPuExpireTime); }},
        {"is_infinite_shuffle",
         [](const UserStateData& user) { return IsInfinite(user.currencyData.infiniteShufflePuExpireTime); }},
        {"is_infinite_three_out",
         [](const UserStateData& user) {
             return IsInfinite(user.currencyData.infiniteThreeOutPuExpireTime);
         }},
    };
    const auto member = members.find(key);
    return member != members.end() ? member->second(record) : Value();
}

}  // namespace

void BIAnalyticsProvider::Send(std::span<const Value> events, Done done) {
    const auto* login = _services.Find<LoginService>();
    auto* http = _services.Find<HTTPService>();
    if (!login || !http || login->LoginData().token.empty()) {
        return Report(done, Result::Failure("nobody is signed in"));
    }
    HTTPOptions options{.config = http->GetBasicConfig(), .query = {}, .onProgress = {}};
    options.config->HttpDataFormat = HTTPDataFormats::MsgPack;
    options.config->RetryCount = 0;  // they are offered again anyway
    options.config->Headers["Authorization"] = "Bearer " + login->LoginData().token;
    http->Post<BIRequest, Value>(
        login->AnalyticsUrl(), {{events.begin(), events.end()}},
        [done = std::move(done)](const APIResponse<Value>& response) {
            // What the server cannot read now it will never read: it must not keep the others waiting.
            Report(done, response.ErrorCode() == 400 ? Result() : static_cast<const Result&>(response));
        },
        std::move(options));
}

Value BIAnalyticsProvider::GetMember(std::string_view key) const {
    if (key == "install_timestamp") return _preferences.GetText("install_timestamp");
    if (key == "install_client_version") return _preferences.GetInt("install_app_version");
    if (key == "user_id") {
        const auto* login = _services.Find<LoginService>();
        return login ? Value(login->LoginData().userId) : Value();
    }
    if (key == "game_id") {
        const auto* analytics = _services.Find<IBIAnalyticsService>();
        return analytics ? Value(analytics->GameId) : Value();
    }
    const auto* features = _services.Find<FeatureResolver>();
    if (!features) return {};
    auto* user = features->Resolve<UserStateFeature>();
    if (!user) return {};
    if (key == "is_new") return user->IsNewUser();
    const UserStateData* record = user->UserStateData();
    return record ? GetRecordMember(*record, key) : Value();
}

}  // namespace vantrel
