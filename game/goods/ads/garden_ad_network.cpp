#include "game/goods/ads/garden_ad_network.h"

#include "framework/controllers/controller_factory.h"
#include "framework/flow/mono_service.h"
#include "game/goods/ads/advertisement.h"

namespace vantrel {

void GardenAdNetwork::Load(AdType, Done onLoaded) {
    GetService<MonoService>()->WaitForUpdateFrames(1, [onLoaded] { Report(onLoaded); });
}

void GardenAdNetwork::Show(AdType type, Done onClosed) {
    constexpr float rewardedSeconds = 8, otherSeconds = 5;
    const bool isRewarded = type == AdType::Rewarded;
    auto* factory = GetService<ControllerFactory>();
    auto* view = factory->CreateView<AdvertisementView>("Advertisement");
    if (!view) return Report(onClosed, Result::Failure("there is no advertisement to show"));
    if (_shown) _shown->DeleteAfterFrame(_shown);
    _shown = factory->Create<AdvertisementController>(isRewarded ? rewardedSeconds : otherSeconds, isRewarded,
                                                      std::move(onClosed));
    _shown->Initialize(*view, true);
}

void GardenAdNetwork::Dispose() {
    if (_shown) _shown->Dispose();
    IAdNetwork::Dispose();
}

}  // namespace vantrel
