#include "game/ground/notifications/reminders.h"

#include "framework/net/http_service.h"

namespace vantrel {

std::string Reminder::Link() const {
    return WithQuery(ReminderLinks, {{"title", title}, {"text", text}, {"time", std::to_string(time)}});
}

}  // namespace vantrel
