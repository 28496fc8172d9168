#pragma once

#include <memory>

#include "engine/scene/links.h"
#include "framework/ads/ad_network.h"

namespace vantrel {

class AdvertisementController;

/// Shows the game's own gardens in its advertisements, since no real advertiser is asked.
class GardenAdNetwork : public IAdNetwork {
public:
    void Start(const std::string& userId, bool hasUserConsent, std::function<void()> onStarted) override;
    void Load(AdType type, Done onLoaded) override;
    void Show(AdType type, OnClosed onClosed) override;
    void ShowBanner(bool isShown) override;
    void Dispose() override;

private:
    void TellImpression(AdType type);

    std::shared_ptr<AdvertisementController> _shown;
    Ref<SceneObject> _banner;
};

}  // namespace vantrel
