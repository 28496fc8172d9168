#include "game/ground/notifications/reminders.h"

#include <cctype>

namespace vantrel {

static std::string ForLink(const std::string& text) {
    std::string link;
    for (const unsigned char c : text) {
        if (std::isalnum(c)) {
            link += static_cast<char>(c);
        } else {
            link += {'%', "0123456789ABCDEF"[c >> 4], "0123456789ABCDEF"[c & 15]};
        }
    }
    return link;
}

std::string Reminder::Link() const {
    return std::string(ReminderLinks) + "title=" + ForLink(title) + "&text=" + ForLink(text) +
           "&time=" + std::to_string(time);
}

}  // namespace vantrel
