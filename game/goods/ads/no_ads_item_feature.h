#pragma once

#include "game/goods/inventory/item_feature.h"

namespace vantrel {

/// An item: minutes without advertisements that come by themselves.
class NoAdsItemFeature : public CurrencyItemFeature {
public:
    NoAdsItemFeature() : CurrencyItemFeature(ItemType::NoAds) {}

protected:
    void DepositAmount(int64_t amount) override;
};

}  // namespace vantrel
