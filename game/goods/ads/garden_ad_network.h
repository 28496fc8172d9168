#pragma once

#include <memory>

#include "framework/ads/ad_network.h"

namespace vantrel {

class AdvertisementController;

/// No real advertiser is asked: the game shows little films about its own gardens.
class GardenAdNetwork : public IAdNetwork {
public:
    void Load(AdType type, Done onLoaded) override;
    void Show(AdType type, Done onClosed) override;
    void Dispose() override;

private:
    std::shared_ptr<AdvertisementController> _shown;
};

}  // namespace vantrel
