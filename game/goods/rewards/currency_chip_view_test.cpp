#include "game/goods/rewards/currency_chip_view.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

TEST(CurrencyChipViewTest, ShortensWhatNobodyCounts) {
    const std::pair<int64_t, const char*> cases[] = {{0, "0"},
                                                     {12345, "12,345"},
                                                     {999999, "999,999"},
                                                     {1000000, "1.00M"},
                                                     {1239999, "1.23M"},
                                                     {99990000, "99.9M"},
                                                     {123456789, "123M"},
                                                     {999999999, "999M"},
                                                     {5000000000, "5.00B"}};
    for (const auto& [amount, text] : cases) EXPECT_EQ(ShortAmount(amount), text);
}

}  // namespace
}  // namespace vantrel
