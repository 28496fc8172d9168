/*
 * Checks tables of amounts against the texts expected for them, and the layout of reward cards
 * against the room they have. The tests call free functions directly and share no fixture or
 * state.
 */
#include <gtest/gtest.h>

#include "game/goods/rewards/package_view_v2.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {
namespace {

TEST(RewardsTest, ShortensLargeAmounts) {
    // Mostly borders: 9999 is the last amount in full, 999'999 must not round up to "1M", and
    // beyond the largest unit the number in front simply grows, as in "1000Q".
    const std::pair<int64_t, const char*> cases[] = {{0, "0"},
                                                     {9999, "9999"},
                                                     {10'000, "10K"},
                                                     {10'050, "10K"},
                                                     {12'345, "12.3K"},
                                                     {999'999, "999.9K"},
                                                     {1'000'000, "1M"},
                                                     {1'050'000, "1.05M"},
                                                     {1'239'999, "1.23M"},
                                                     {1'500'000, "1.5M"},
                                                     {5'000'000'000, "5B"},
                                                     {7'250'000'000'000, "7.25T"},
                                                     {1'000'000'000'000'000'000, "1000Q"}};
    for (const auto& [amount, text] : cases) EXPECT_EQ(FormatCurrencyDefault(amount), text);
    // A higher `firstShort` keeps 12'345 whole, while 0 still does not shorten 999, since nothing
    // below 1000 is. A negative amount is cut by its magnitude and keeps its sign.
    EXPECT_EQ(FormatCurrencyDefault(12'345, 100'000), "12345");
    EXPECT_EQ(FormatCurrencyDefault(999, 0), "999");
    EXPECT_EQ(FormatCurrencyDefault(-1500, 0), "-1.5K");
}

TEST(RewardsTest, CountsInTheUnitThatWasAskedFor) {
    CurrencyFormat exact;
    exact.MaxDigitsAfterDotMega = 3;
    CurrencyFormat generous;
    generous.roundMode = RoundMode::Ceil;
    // 5'000 is above its limit but less than one million, so it stays in full. 1'234'567 counted
    // in thousands has two digits after the dot because its own size is in millions. The
    // multiplier 0.01 fits no unit, so the usual one takes its place.
    const struct {
        int64_t value, limit;
        double multiplier;
        CurrencyFormat format;
        const char* text;
    } cases[] = {{5'000, 1'000, 1e-6, {}, "5000"},
                 {2'000'000, 1'000'000, 1e-6, {}, "2M"},
                 {1'001'000, 1'000'000, 1e-6, {}, "1M"},
                 {1'001'000, 1'000'000, 1e-6, exact, "1.001M"},
                 {1'234'567, 10'000, 1e-3, {}, "1234.56K"},
                 {10'050, 10'000, 1e-3, generous, "10.1K"},
                 {12'345, 10'000, /*wrong*/ 0.01, {}, "12.3K"}};
    for (const auto& each : cases)
        EXPECT_EQ(FormatCurrency(each.value, each.limit, each.multiplier, each.format), each.text);
}

TEST(RewardsTest, SaysHowMuchThereIs) {
    // Times are in minutes: 119 is just under two hours and stays in minutes, and 1440 is one day,
    // which only NoAds shows in hours.
    const struct {
        ItemType kind;
        int64_t amount;
        const char* text;
    } cases[] = {{ItemType::Coins, 1000, "+1000"},
                 {ItemType::Chest, 1, ""},
                 {ItemType::Chest, 2, ""},
                 {ItemType::InfiniteLives, 119, "119m"},
                 {ItemType::InfiniteLives, 179, "2h"},
                 {ItemType::InfiniteLives, 1440, "1d"},
                 {ItemType::NoAds, 1440, "24h"},
                 {ItemType::NoAds, 2880, "2d"}};
    for (const auto& [kind, amount, text] : cases) EXPECT_EQ(RewardText(KindOf(kind), amount), text);
}

TEST(RewardsTest, KeepsAllCardsInTheirRoom) {
    constexpr Vec2 card{250, 280}, gap{24, 24}, room{840, 300};
    for (int count = 1; count <= 16; ++count) {
        const CardGrid grid = FitCards(count, card, gap, room);
        // Rounded up, so a last row that is partly filled counts: 8 cards in 4 columns give 11 / 4
        // = 2 rows.
        const int rows = (count + grid.columns - 1) / grid.columns;
        const auto columns = static_cast<float>(grid.columns);
        // Gaps lie only between cards, hence one less than there are columns. The 0.01 allows for
        // float rounding.
        EXPECT_LE((columns * (card.x + gap.x) - gap.x) * grid.scale, room.x + 0.01f) << count;
        EXPECT_LE((static_cast<float>(rows) * (card.y + gap.y) - gap.y) * grid.scale, room.y + 0.01f)
            << count;
    }
    // Three cards take 3 * 274 - 24 = 798 of the 840 in width, so they need no shrinking.
    EXPECT_EQ(FitCards(3, card, gap, room).columns, 3);
    EXPECT_EQ(FitCards(3, card, gap, room).scale, 1);
    // One row of eight is 2168 wide and would shrink to about 0.39; two rows of four are 584 high
    // and shrink to about 0.51.
    EXPECT_EQ(FitCards(8, card, gap, room).columns, 4) << "two rows are larger than one";
}

}  // namespace
}  // namespace vantrel
