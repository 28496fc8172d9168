#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenAnalytics(Parts& parts);
void OpenDebug(Parts& parts);
void OpenLanguage(Parts& parts);
void OpenNotifications(Parts& parts);

inline void OpenGround(Parts& parts) {
    OpenAnalytics(parts);
    OpenDebug(parts);
    OpenLanguage(parts);
    OpenNotifications(parts);
}

}  // namespace vantrel
