#pragma once

#include <algorithm>
#include <optional>

#include "framework/core/feature_resolver.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/debug/tester_commands.h"
#include "game/pastimes/calendar/reward_calendar.h"
#include "game/pastimes/calendar/weekly_calendar_records.h"

namespace vantrel {

/// The reward calendar, which thanks players for coming back day after day; see `RewardCalendar` for the
/// rules.
class WeeklyCalendarFeature : public BaseFeature,
                              public ILobbyPopupSource,
                              public IKeepsTimes,
                              public ITesterCommands {
public:
    /// Shows what waits when the player has come home, once in a run of the game.
    void CheckAndShowPopupIfReady();
    void CheckAndShowPopup() override { CheckAndShowPopupIfReady(); }
    LobbyTurn Turn() const override { return LobbyTurn::RewardCalendar; }
    /// Shows the calendar. A player who has missed a day begins anew.
    void ShowWeeklyCalendarPopup();

    /// The day to claim, from 0 to 6, whatever a broken record says.
    int Day() const { return std::clamp(Data().day, 0, RewardCalendar::WeekDays - 1); }
    int MonthDay() const { return Data().monthDay; }
    /// The reward of a day, none when the server has none for it.
    std::optional<Items> TryGetRewardForDay(int day) const;
    /// The month's rewards, empty when the server has none at all.
    std::vector<RewardCalendarMonth> TryGetCurrentMonthRewards() const;

    /// Whether the day is still to be claimed. What the player was shown counts, even if the server has ended
    /// the calendar meanwhile.
    bool CanClaim() const;
    /// Pays what the player was shown for the current day, in the same save as the next day. What the month
    /// adds to it waits in the record until it is taken, or until the next start.
    void Claim(const Items& reward, const Items& monthGift);
    void TakeMonthGift();

    /// Sets the day of the month, counted from 0; the last one stands for all later ones. For testers.
    void SetMonthDay(int monthDay);
    std::vector<TesterCommand> Commands() override;

    std::vector<StoredTime> StoredTimes() override;

protected:
    void Initialize() override;

private:
    WeeklyCalendarData& Data() const;
    /// The calendar's settings. None while it is not for this player.
    const RewardCalendarGameContent* Content() const;

    bool _showed = false;
};

}  // namespace vantrel
