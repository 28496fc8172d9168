#pragma once

#include <optional>

#include "framework/core/feature_resolver.h"
#include "game/goods/milestones/lobby_guest.h"
#include "game/pastimes/calendar/reward_calendar.h"
#include "game/pastimes/calendar/weekly_calendar_records.h"

namespace vantrel {

/// The reward calendar, which thanks players for coming back day after day; see `RewardCalendar` for the
/// rules.
class WeeklyCalendarFeature : public BaseFeature, public ILobbyGuest {
public:
    /// When the player has come home. Shows what waits, once in a run of the game.
    void CheckAndShowPopupIfReady();
    void CheckAndShowPopup() override { CheckAndShowPopupIfReady(); }
    LobbyTurn Turn() const override { return LobbyTurn::RewardCalendar; }
    void ShowWeeklyCalendarPopup();

    int Day() const { return Data().day; }
    int MonthDay() const { return Data().monthDay; }
    Items GetRewardForDay(int day) const;
    std::vector<RewardCalendarMonth> GetCurrentMonthRewards() const;

    /// The day's reward, and what the month adds to it, reach the player in the same save as the next day.
    /// Gives all of it, or nothing when it is too early.
    std::optional<Items> Claim();

private:
    WeeklyCalendarData& Data() const;
    /// None while the calendar is not for this player.
    const RewardCalendarGameContent* Content() const;

    bool _showed = false;
};

}  // namespace vantrel
