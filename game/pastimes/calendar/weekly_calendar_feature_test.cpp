#include "game/pastimes/calendar/weekly_calendar_feature.h"

#include "game/goods/inventory/player_fixture.h"

namespace vantrel {
namespace {

class WeeklyCalendarFeatureTest : public PlayerTest {
protected:
    WeeklyCalendarFeatureTest() {
        calendar = &Add<WeeklyCalendarFeature>();
        LoadPlayer();
        content->GameContent(&WeeklyCalendarSettings::rewardCalendar).data.emplace().active = true;
        core.Step(1);
    }
    static Items Coins(int64_t amount) {
        Items items;
        items._coins = {{amount}};
        return items;
    }

    WeeklyCalendarFeature* calendar = nullptr;
};

TEST_F(WeeklyCalendarFeatureTest, PaysWhatWasShownOnceAndTheMonthsGiftAfterwards) {
    content->GameContent(&WeeklyCalendarSettings::rewardCalendar).data.reset();  // while it was shown
    for (int i = 0; i < 2; ++i) calendar->Claim(Coins(50), Coins(100));
    EXPECT_EQ(Stored().currencyData.coins, 1050);
    EXPECT_EQ(calendar->MonthDay(), 1);
    for (int i = 0; i < 2; ++i) calendar->TakeMonthGift();
    EXPECT_EQ(Stored().currencyData.coins, 1150);
}

TEST_F(WeeklyCalendarFeatureTest, ABrokenRecordStillHasADay) {
    user->Part<WeeklyCalendarRecord>().weeklyCalendarData.day = 9;
    EXPECT_EQ(calendar->Day(), 6);
}

TEST_F(WeeklyCalendarFeatureTest, TheMonthsGiftOutlivesTheGame) {
    calendar->Claim(Coins(50), Coins(100));
    user->LoadUserData({});
    core.Step(1);
    EXPECT_EQ(Stored().currencyData.coins, 1150);
}

}  // namespace
}  // namespace vantrel
