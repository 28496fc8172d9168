#pragma once

#include <string>
#include <vector>

#include "framework/core/config.h"
#include "game/ground/clock/time_range.h"

namespace vantrel {

struct SaleLevels {
    int x = 0, y = 0;  ///< the first and the last one; no last one when `y` is 0

    static constexpr FieldNote fieldNotes[] = {{"y", AnyNumber}};

    bool Contains(int level) const { return level >= x && (y <= 0 || level <= y); }
};
BOOST_DESCRIBE_STRUCT(SaleLevels, (), (x, y))

/// What a sale offers, to whom, and when.
struct BaseSaleConfig : BaseFeatureConfig {
    SaleLevels ActiveLevelRange;
    std::vector<TimeRange> ActiveTimeRanges;    ///< it may begin in these
    std::vector<TimeRangeDayMonth> ExactTimes;  ///< and in these, which go first
    std::string ProductId;
    int DurationInMinutes = 0;  ///< from its first appearance on, once; 0 for until its window closes
    std::string SalePopupPrefab;
    int PurchaseLimit = 1;  ///< who has reached it is left in peace for good
    std::string UnlockAvatarName, UnlockFrameName;
    std::string ExtraItem;  ///< a view that shows what else comes with it
};
BOOST_DESCRIBE_STRUCT(BaseSaleConfig, (BaseFeatureConfig),
                      (ActiveLevelRange, ActiveTimeRanges, ExactTimes, ProductId, DurationInMinutes,
                       SalePopupPrefab, PurchaseLimit, UnlockAvatarName, UnlockFrameName, ExtraItem))

struct StarterSaleConfig : BaseSaleConfig {};
BOOST_DESCRIBE_STRUCT(StarterSaleConfig, (BaseSaleConfig), ())

struct LunarSaleConfig : BaseSaleConfig {};
BOOST_DESCRIBE_STRUCT(LunarSaleConfig, (BaseSaleConfig), ())

struct BlossomSaleConfig : BaseSaleConfig {};
BOOST_DESCRIBE_STRUCT(BlossomSaleConfig, (BaseSaleConfig), ())

}  // namespace vantrel
