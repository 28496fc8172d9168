#include "framework/ads/ads_service.h"

#include <algorithm>

#include "framework/core/enum_names.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

void AdsService::Start() {
    for (const AdType type : {AdType::Rewarded, AdType::Interstitial}) {
        if (_ads[type].state == AdState::None) Load(type);
    }
}

void AdsService::Load(AdType type) {
    auto* network = GetService<IAdNetwork>();
    if (!network || IsDisposed()) return;
    _ads[type].state = AdState::Loading;
    network->Load(type, [this, type](const Result& result) {
        if (IsDisposed()) return;
        Ad& ad = _ads[type];
        if (result.Success()) {
            ad = {.state = AdState::Ready};
            return;
        }
        constexpr int mostDoublings = 6;
        ad.failedLoads = std::min(ad.failedLoads + 1, mostDoublings);
        GetService<TimerService>()->StartTimer(static_cast<float>(1 << ad.failedLoads),
                                               [this, type] { Load(type); },
                                               {.timeMode = TimerService::TimeMode::RealTime});
    });
}

bool AdsService::IsReady(AdType type) const {
    const auto found = _ads.find(type);
    return found != _ads.end() && found->second.state == AdState::Ready;
}

void AdsService::ShowAd(AdType type, const std::string& caller, Done onComplete) {
    if (!IsReady(type)) {
        const std::string error = "Failed to show an ad because it wasn't loaded!";
        Emit(EventName::ad_started, EventCategory::failed, type,
             {{"placement_name", caller}, {"error", error}});
        return Report(onComplete, Result::Failure(error));
    }
    Emit(EventName::ad_started, EventCategory::completed, type, {{"placement_name", caller}});
    _ads[type].state = AdState::Showing;
    GetService<IAdNetwork>()->Show(type, [this, type, onComplete](const Result& result) {
        Load(type);
        if (type == AdType::Rewarded && result.Failed())
            return Report(onComplete, Result::Failure("Closing Ad without earning reward"));
        Emit(EventName::ad_ended, EventCategory::completed, type);
        Report(onComplete);
    });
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
