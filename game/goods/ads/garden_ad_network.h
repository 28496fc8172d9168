#pragma once

#include <memory>

#include "framework/ads/ad_network.h"

namespace vantrel {

class AdvertisementController;

/// Shows little films about the game's own gardens as advertisements, since no real advertiser is asked.
class GardenAdNetwork : public IAdNetwork {
public:
    void Load(AdType type, Done onLoaded) override;
    void Show(AdType type, Done onClosed) override;
    void Dispose() override;

private:
    std::shared_ptr<AdvertisementController> _shown;
};

}  // namespace vantrel
