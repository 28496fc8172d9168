#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenCalendar(Parts& parts);
void OpenCookie(Parts& parts);
void OpenDaily(Parts& parts);
void OpenFortune(Parts& parts);
void OpenRush(Parts& parts);
void OpenTaps(Parts& parts);
void OpenZen(Parts& parts);

inline void OpenPastimes(Parts& parts) {
    OpenCalendar(parts);
    OpenCookie(parts);
    OpenDaily(parts);
    OpenFortune(parts);
    OpenRush(parts);
    OpenTaps(parts);
    OpenZen(parts);
}

}  // namespace vantrel
