#include "framework/ads/ads_service.h"

#include <algorithm>

#include "engine/input/input.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/overlays/system_alerts_service.h"

namespace vantrel {

void AdsService::Initialize() {
    _isActive = Configs()->GetConfigOrUsual<AdsServiceConfig>().IsOn();
    if (_input)
        Listen(GetService<MonoService>()->OnUpdate, [this](float seconds) { GoOnBehindLostAds(seconds); });
}

void AdsService::InitializeSDK(const std::string& userId, bool hasUserConsent) {
    auto* network = GetService<IAdNetwork>();
    if (!network || std::exchange(_isAsked, true)) return;
    Listen(network->OnAdImpressionPaid,
           [this](const AdImpressionData& impression) { OnAdImpressionPaid.Raise(impression); });
    network->Start(userId, hasUserConsent, [this] {
        if (IsDisposed()) return;
        _isStarted = true;
        for (const AdType type : {AdType::Rewarded, AdType::Interstitial, AdType::Banner}) LoadAd(type);
    });
}

void AdsService::LoadAd(AdType type) {
    if (IsDisposed()) return;
    _ads[type].state = AdState::Loading;
    GetService<IAdNetwork>()->Load(type, [this, type](const Result& result) {
        if (IsDisposed()) return;
        if (result.Failed()) return LoadFailed(type, result.ToString());
        _ads[type] = {.state = AdState::Ready};
    });
}

void AdsService::LoadFailed(AdType type, const std::string& error) {
    // Banners are renewed by the network itself.
    if (type == AdType::Banner) {
        const std::string message = "Failed to load banner : " + error;
        Debugger::LogError(message);
        return Emit(EventName::ad_started, EventCategory::failed, type, {{"error", message}});
    }
    constexpr int mostDoublings = 6;
    Ad& ad = _ads[type];
    ad.failedLoads = std::min(ad.failedLoads + 1, mostDoublings);
    GetService<TimerService>()->StartTimer(static_cast<float>(1 << ad.failedLoads),
                                           [this, type] { LoadAd(type); },
                                           {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
}

bool AdsService::IsReady(AdType type) const {
    const auto found = _ads.find(type);
    return found != _ads.end() && found->second.state == AdState::Ready;
}

bool AdsService::CanShowAdOnLevel(int level) const {
    const auto* config = Configs()->GetConfig<AdsServiceConfig>();
    if (!config || level < config->_minLevel) return false;
    const int after = level - config->_minLevel;
    return config->_everyNthLevel == 0 ? after == 0 : after % config->_everyNthLevel == 0;
}

void AdsService::ShowAd(AdType type, const std::string& caller, Done onComplete) {
    if (IsAdsDisabled()) return Report(onComplete);
    if (!IsReady(type)) {
        const std::string error = "Failed to show an ad because it wasn't loaded!";
        if (type == AdType::Rewarded) Debugger::Log("Rewarded Ad: " + error);
        Emit(EventName::ad_started, EventCategory::failed, type,
             {{"placement_name", caller}, {"error", error}});
        return Report(onComplete, Result::Failure(error));
    }
    if (type == AdType::Banner) {
        GetService<IAdNetwork>()->ShowBanner(true);
        return Report(onComplete);
    }
    Emit(EventName::ad_started, EventCategory::completed, type, {{"placement_name", caller}});
    const auto end = [this, type, onComplete, isOver = std::make_shared<bool>(false)](
                         AdEnd how, const std::string& error) {
        if (std::exchange(*isOver, true)) return;
        _ads[type].end = {};
        LoadAd(type);
        Closed(type, how, error, onComplete);
    };
    _ads[type] = {.state = AdState::Showing, .end = end};
    GetService<IAdNetwork>()->Show(type, end);
}

/// A network may never tell that its advertisement is over. Its time says nothing, since the game's own may
/// stand still behind it or not. But no touch gets through: whoever touches the game sees none any more. The
/// game's own ones, which are touched themselves, are shorter than this time.
void AdsService::GoOnBehindLostAds(float seconds) {
    constexpr float longestOpening = 15;
    for (auto& [type, ad] : _ads) {
        if (!ad.end) continue;
        ad.seconds += seconds;
        if (ad.seconds > longestOpening && _input->HasAnyInputBegan())
            std::exchange(ad.end, {})(AdEnd::NotDisplayed, "its end was never told");
    }
}

void AdsService::Closed(AdType type, AdEnd end, const std::string& error, const Done& onComplete) {
    const bool hasToPay = type == AdType::Rewarded;
    if (end == AdEnd::NotDisplayed) {
        const std::string message =
            hasToPay ? "Failed to show an ad: " + std::string(EnumName(type)) + " " + error : error;
        if (hasToPay) Debugger::LogError(message);
        Emit(EventName::ad_started, EventCategory::failed, type, {{"error", message}});
    } else if (!hasToPay || end == AdEnd::Watched) {
        Emit(EventName::ad_ended, EventCategory::completed, type);
    }
    Report(onComplete, hasToPay && end != AdEnd::Watched
                           ? Result::Failure("Closing Ad without earning reward")
                           : Result());
}

void AdsService::HideAd(AdType type) {
    if (type == AdType::Banner && !IsAdsDisabled()) GetService<IAdNetwork>()->ShowBanner(false);
}

void AdsService::ShowAdsDebugger() const {
    std::string states = IsAdsDisabled() ? "off\n" : "";
    for (const auto& [type, ad] : _ads)
        states += std::string(EnumName(type)) + ": " + std::string(EnumName(ad.state)) + "\n";
    GetService<SystemAlertsService>()->ShowAlertMessage(
        {.Title = "Ads", .Message = states, .ButtonText = {}, .ResourceName = {}});
}

void AdsService::Emit(EventName name, EventCategory category, AdType type, Value::Map properties) const {
    auto* analytics = Services()->Find<IAnalyticsService>();
    if (!analytics) return;
    properties.emplace_back("type", EnumName(type));
    analytics->Emit(name, category, std::move(properties));
}

void AdsService::Dispose() {
    _ads.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
