#include "engine/device/notification.h"

namespace vantrel {

// With an action the program waits for the end of the message, and then prints the action that was chosen.
Notification::Notification(const std::string& title, const std::string& text)
    : _program({"notify-send", "--app-name=Vantrel", "--action=default=Vantrel", "--", title, text}) {}

}  // namespace vantrel
