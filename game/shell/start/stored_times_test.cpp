#include <gtest/gtest.h>

#include "game/shell/start/stored_times_feature.h"

namespace vantrel {
namespace {

constexpr int64_t Hour = 3'600'000, Day = 24 * Hour, Year = 365 * Day;
constexpr int64_t Today = 20'000 * Day, Now = Today + 15 * Hour;

struct Case {
    const char* what;
    int64_t stored, savedAt;
    std::optional<std::chrono::hours> longest;
    StoredTime::Kind kind;
    int64_t right;
};

TEST(StoredTimesTest, AWrongDateLocksNothingAndGivesNothingTwice) {
    using std::chrono::hours;
    using Kind = StoredTime::Kind;
    const std::optional<hours> any;
    for (const Case& each : std::initializer_list<Case>{
             {"nothing", 0, Now + Year, any, Kind::Ms, 0},
             {"endless lives for two hours", Now + 2 * Hour, Now, any, Kind::Ms, Now + 2 * Hour},
             {"the same, bought a year ahead", Now + Year + 2 * Hour, Now + Year, any, Kind::Ms,
              Now + 2 * Hour},
             {"the same, bought before the date went wrong", Now + Hour, Now + Year, any, Kind::Ms,
              Now + Hour},
             {"the gift of the day, taken now", Now - Hour, Now, hours(0), Kind::Ms, Now - Hour},
             {"the same, a week ahead", Now + 7 * Day - Hour, Now + 7 * Day, hours(0), Kind::Ms, Now},
             {"a calendar gift", Today + 2 * Day, Now, hours(48), Kind::Midnight, Today + 2 * Day},
             {"the same, a year and some hours ahead", Today + Year + 2 * Day, Now + Year - 14 * Hour,
              hours(48), Kind::Midnight, Today + 2 * Day},
             {"the same, in an old record", Today + Year + 2 * Day, 0, hours(48), Kind::Midnight,
              Today + Day},
             {"an offer that was made shorter", Now + 2 * Day, Now - Hour, hours(24), Kind::Offer, Now + Day},
             {"the same, a year ahead", Now + Year + 2 * Hour, Now + Year, hours(24), Kind::Offer,
              Now + 2 * Hour},
             {"a cookie of tomorrow", Today + 2 * Day, Now + Day, any, Kind::Midnight, Today + Day}}) {
        int64_t time = each.stored;
        StoredTimesFeature::SetRight({{"it", time, each.longest, each.kind}}, each.savedAt, Now);
        EXPECT_EQ(time, each.right) << each.what;
    }
    // Bought a day ago by the date, and ten minutes ago by the device.
    int64_t bought = Now - Day + 2 * Hour, waited = bought;
    StoredTimesFeature::SetRight({{"bought", bought, any, Kind::Bought}, {"waited", waited, any}}, Now - Day,
                                 Now, Hour / 6);
    EXPECT_EQ(bought, Now + 2 * Hour - Hour / 6);
    EXPECT_EQ(waited, Now - Day + 2 * Hour) << "who comes back tomorrow need not wait again";
    constexpr int64_t at1970 = 621'355'968'000'000'000;
    int64_t ticks = at1970 + (Now + Year) * 10'000;
    StoredTimesFeature::SetRight({{"ticks", ticks, hours(0), Kind::Ticks}}, Now + Year, Now);
    EXPECT_EQ(ticks, at1970 + Now * 10'000);
}

TEST(StoredTimesTest, WhoSetsTheDateBackAndForthWaitsAsLongAsBefore) {
    using std::chrono::hours;
    const struct {
        const char* what;
        std::optional<int64_t> passed;  ///< until the date is right again
        int64_t right;
    } cases[] = {{"set forward a minute later", Hour / 60, Now - Hour},
                 {"a day later, after the date was wrong", Day, Now - Day},
                 {"nobody knows", {}, Now - Day}};
    for (const auto& [what, passed, right] : cases) {
        int64_t gift = Now - Hour, bought = Now + Hour;
        const std::vector<StoredTime> times{{"gift", gift, hours(0)},
                                            {"bought", bought, {}, StoredTime::Kind::Bought}};
        KeptWaits kept;
        const auto start = [&](int64_t savedAt, int64_t now, std::optional<int64_t> since) {
            StoredTimesFeature::KeepWaits(times, kept, savedAt, now, since);
            StoredTimesFeature::SetRight(times, savedAt, now, since);
        };
        start(Now, Now - Day, 0);
        EXPECT_EQ(gift, Now - Day) << what;
        start(Now - Day, Now, passed);
        EXPECT_EQ(gift, right) << what;
        EXPECT_TRUE(kept.byName.empty()) << what;
    }
}

TEST(StoredTimesTest, BoughtTimeOutlastsAWrongDateWhereTheDeviceStartsAnewInBetween) {
    const struct {
        const char* what;
        int64_t lastSave;  ///< before the next start, an hour after the first one by the right date
        int64_t right;
    } cases[] = {{"the date was wrong until then", Now - Year + Hour / 2, Now + 2 * Hour},
                 {"a year was played since, so the earlier date was the wrong one", Now - Hour,
                  Now - Year + 2 * Hour}};
    for (const auto& [what, lastSave, right] : cases) {
        int64_t bought = Now + 2 * Hour;
        const std::vector<StoredTime> times{{"bought", bought, {}, StoredTime::Kind::Bought}};
        KeptWaits kept;
        const auto start = [&](int64_t savedAt, int64_t now) {
            StoredTimesFeature::KeepWaits(times, kept, savedAt, now, {});
            StoredTimesFeature::SetRight(times, savedAt, now);
        };
        start(Now, Now - Year);
        EXPECT_EQ(bought, Now - Year + 2 * Hour) << what;
        start(lastSave, Now + Hour);
        EXPECT_EQ(bought, right) << what;
    }
}

}  // namespace
}  // namespace vantrel
