#pragma once

#include <filesystem>

#include "game/ground/notifications/reminders.h"

namespace vantrel {

/// Has the system start this program for a moment whenever a reminder is due, by a timer for each.
///
/// Only the timers of this data folder are touched. Titles and texts lie in that folder, never in what the
/// system runs.
class SystemReminders : public IReminders {
public:
    /// `units` is where the system looks for a user's timers.
    SystemReminders(const std::filesystem::path& data, std::filesystem::path units = UserUnits());

    /// Whether the system can start programs by a timer.
    static bool IsAvailable();
    static std::filesystem::path UserUnits();

    void Keep(const std::vector<Reminder>& reminders, const std::string& description) override;

private:
    const std::filesystem::path _data, _units;
    const std::string _mark;  ///< in the names of all its timers
};

/// Shows a reminder, when a timer has started the program for it, and opens the game for whoever touches it.
/// A game that is open already reminds by itself. Gives the program's exit code: not 0 when there is no
/// desktop yet that could show it.
int ShowReminder(const std::filesystem::path& data, const std::string& name);

}  // namespace vantrel
