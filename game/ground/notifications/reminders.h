#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

/// A message for the player at a moment to come.
struct Reminder {
    std::string channel, title, text;
    int64_t time = 0;          ///< in Unix milliseconds
    std::optional<int> place;  ///< in its schedule; older games didn't note it

    /// The link that opens the game when somebody touches the reminder. It says all that is in it.
    std::string Link() const;
};
BOOST_DESCRIBE_STRUCT(Reminder, (), (channel, title, text, time, place))

constexpr char ReminderLinks[] = "vantrel://reminder";

/// Reminds players who have closed the game.
class IReminders {
public:
    virtual ~IReminders() = default;
    /// Plans these reminders and no others. The description is for people who look at what their system has
    /// planned.
    virtual void Keep(const std::vector<Reminder>& reminders, const std::string& description) = 0;
};

}  // namespace vantrel
