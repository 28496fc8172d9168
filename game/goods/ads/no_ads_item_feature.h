#pragma once

#include "game/goods/inventory/base_item_feature.h"

namespace vantrel {

/// An item: minutes without advertisements that come by themselves.
class NoAdsItemFeature : public BaseItemCurrencyFeature {
public:
    NoAdsItemFeature() : BaseItemCurrencyFeature(ItemType::NoAds) {}

protected:
    void DepositAmount(int64_t amount) override;
};

}  // namespace vantrel
