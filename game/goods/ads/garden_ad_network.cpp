#include "game/goods/ads/garden_ad_network.h"

#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "game/goods/ads/advertisement.h"

namespace vantrel {

void GardenAdNetwork::Start(const std::string&, bool, std::function<void()> onStarted) {
    GetService<MonoService>()->WaitForUpdateFrames(1, std::move(onStarted));
}

void GardenAdNetwork::Load(AdType, Done onLoaded) {
    GetService<MonoService>()->WaitForUpdateFrames(1, [onLoaded] { Report(onLoaded); });
}

void GardenAdNetwork::Show(AdType type, OnClosed onClosed) {
    constexpr float rewardedSeconds = 8, otherSeconds = 5;
    const bool isRewarded = type == AdType::Rewarded;
    auto* factory = GetService<ControllerFactory>();
    auto* view = factory->CreateView<AdvertisementView>("Advertisement");
    if (!view) return onClosed(AdEnd::NotDisplayed, "there is no advertisement to show");
    if (_shown) _shown->DeleteAfterFrame(_shown);
    _shown = factory->Create<AdvertisementController>(isRewarded ? rewardedSeconds : otherSeconds, isRewarded,
                                                      std::move(onClosed));
    _shown->Initialize(*view, true);
    TellImpression(type);
}

void GardenAdNetwork::ShowBanner(bool isShown) {
    Scene& scene = GetService<ControllerFactory>()->GetScene();
    if (!_banner && isShown) _banner = scene.Engine().views->Create(scene, "AdBanner", nullptr);
    if (!_banner || _banner->IsActive() == isShown) return;
    _banner->SetActive(isShown);
    if (isShown) TellImpression(AdType::Banner);
}

/// These advertisements are told without a price: nobody pays for them.
void GardenAdNetwork::TellImpression(AdType type) {
    const std::string format(EnumName(type));
    OnAdImpressionPaid.Raise({"Vantrel Gardens", "garden_" + format, format, 0});
}

void GardenAdNetwork::Dispose() {
    if (_shown) _shown->Dispose();
    if (_banner) _banner->Destroy();
    IAdNetwork::Dispose();
}

}  // namespace vantrel
