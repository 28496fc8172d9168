#include "engine/device/notification.h"

namespace vantrel {

// With an action the program waits for the end of the message, and then prints the action that was chosen.
// The desktop takes the picture from the entry in its menu.
Notification::Notification(const std::string& title, const std::string& text)
    : _process({"notify-send", "--app-name=Vantrel", "--hint=string:desktop-entry:vantrel",
                "--action=default=Vantrel", "--", title, text}) {}

}  // namespace vantrel
