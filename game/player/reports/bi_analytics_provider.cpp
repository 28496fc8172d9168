#include "game/player/reports/bi_analytics_provider.h"

#include "engine/storage/preferences.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "framework/social/facebook_service.h"
#include "framework/states/fsm.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/items/item_kinds.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

struct BIRequest {
    Value::List events;
};
BOOST_DESCRIBE_STRUCT(BIRequest, (), (events))

Value IsInfinite(UnixMs expireTime) { return DateTimeUtils::SecondsLeft(expireTime) > 1; }

/// The property that the record gives under a key; none for any other key.
Value GetRecordProperty(const UserStateData& record, std::string_view key) {
    if (key == "user_level") return record.currentLevel;
    if (key == "current_scene") return record.scenes.empty() ? -1 : record.scenes.back().sceneId;
    if (key == "is_infinite_life") return IsInfinite(record.infiniteLivesExpireTime);
    for (const ItemKind& kind : ItemKinds()) {
        if (key.empty() || kind.reportedAs != key) continue;
        return kind.stock ? Value(record.currencyData.*kind.stock)
                          : IsInfinite(record.currencyData.*kind.endlessUntil);
    }
    return {};
}

}  // namespace

bool BIAnalyticsProvider::IsReady() const {
    const auto* login = _services.Find<LoginService>();
    return login && _services.Find<HTTPService>() && !login->LoginData().token.empty();
}

void BIAnalyticsProvider::Send(std::span<const Value> events, Done done) {
    if (!IsReady()) return Report(done, Result::Failure("nobody is signed in"));
    const auto* login = _services.Find<LoginService>();
    auto* http = _services.Find<HTTPService>();
    HTTPOptions options{.requestConfig = http->GetBasicConfig(), .queryData = {}, .progressCallback = {}};
    options.requestConfig->HttpDataFormat = HTTPDataFormats::MsgPack;
    options.requestConfig->RetryCount = 0;      // they are offered again anyway
    options.requestConfig->PrintError = false;  // an error is reported, which would fail again
    options.requestConfig->Headers["Authorization"] = "Bearer " + login->LoginData().token;
    http->Post<BIRequest, Value>(
        login->AnalyticsUrl(), {{events.begin(), events.end()}},
        [done = std::move(done)](const APIResponse<Value>& response) { Report(done, response); },
        std::move(options));
}

Value BIAnalyticsProvider::GetProperty(std::string_view key) const {
    if (key == "install_timestamp")
        return int64_t{std::atoll(_preferences.GetText("install_timestamp").c_str())};
    if (key == "install_client_version") return _preferences.GetInt("install_app_version");
    if (key == "user_id") {
        const auto* login = _services.Find<LoginService>();
        return login ? Value(login->LoginData().userId) : Value();
    }
    if (key == "fbuid") {
        const auto* facebook = _services.Find<FacebookService>();
        return facebook ? Value(facebook->fbuid()) : Value();
    }
    if (key == "from" || key == "to") {
        const auto* states = _services.Find<ClientFSM>();
        const int state = !states ? -1 : key == "from" ? states->From() : states->To();
        return state < 0 ? Value() : Value(state);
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
    return record ? GetRecordProperty(*record, key) : Value();
}

}  // namespace vantrel
