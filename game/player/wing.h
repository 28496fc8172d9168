#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenContent(Parts& parts);
void OpenLogin(Parts& parts);
void OpenRealtime(Parts& parts);
void OpenReports(Parts& parts);
void OpenUpdate(Parts& parts);
void OpenUser(Parts& parts);

inline void OpenPlayer(Parts& parts) {
    OpenContent(parts);
    OpenLogin(parts);
    OpenRealtime(parts);
    OpenReports(parts);
    OpenUpdate(parts);
    OpenUser(parts);
}

}  // namespace vantrel
