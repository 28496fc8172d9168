#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

/// Words for a moment to come.
struct Reminder {
    std::string channel, title, text;
    int64_t time = 0;  ///< in Unix milliseconds

    /// What opens the game when somebody touches the reminder. It says all that is in it.
    std::string Link() const;
};
BOOST_DESCRIBE_STRUCT(Reminder, (), (channel, title, text, time))

constexpr std::string_view ReminderLinks = "vantrel://reminder?";

/// Reminds players who have closed the game.
class IReminders {
public:
    virtual ~IReminders() = default;
    /// Of these and nothing else. The description is for people who look at what their system has planned.
    virtual void Keep(const std::vector<Reminder>& reminders, const std::string& description) = 0;
};

/// Has the system start this program for a moment whenever a reminder is due, by a timer for each.
///
/// Only the timers of this data folder are touched. Titles and texts lie in that folder, never in what the
/// system runs.
class SystemReminders : public IReminders {
public:
    /// `units` is where the system looks for a user's timers.
    SystemReminders(const std::filesystem::path& data, std::filesystem::path units = UserUnits());

    /// Whether there is a system that would do it.
    static bool IsAvailable();
    static std::filesystem::path UserUnits();

    void Keep(const std::vector<Reminder>& reminders, const std::string& description) override;

private:
    const std::filesystem::path _data, _units;
    const std::string _mark;  ///< in the names of all its timers
};

/// What the program does when a timer has started it. Shows the reminder, and opens the game for whoever
/// touches it. A game that is open already reminds by itself.
void ShowReminder(const std::filesystem::path& data, const std::string& name);

}  // namespace vantrel
