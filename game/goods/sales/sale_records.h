#pragma once

#include "engine/records/type_of.h"

namespace vantrel {

struct SaleData {
    int64_t expiresAt = 0;
    bool activated = false;
    int purchaseCount = 0;
};
BOOST_DESCRIBE_STRUCT(SaleData, (), (expiresAt, activated, purchaseCount))

/// The sales' part of the player's record.
struct SaleRecord {
    SaleData firstTimeSaleData, blossomData, lunarSaleData;
};
BOOST_DESCRIBE_STRUCT(SaleRecord, (), (firstTimeSaleData, blossomData, lunarSaleData))

}  // namespace vantrel
