#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenEventBase(Parts& parts);
void OpenCollector(Parts& parts);
void OpenJigsaw(Parts& parts);
void OpenStreak(Parts& parts);
void OpenSymbols(Parts& parts);

inline void OpenEvents(Parts& parts) {
    OpenEventBase(parts);
    OpenCollector(parts);
    OpenJigsaw(parts);
    OpenStreak(parts);
    OpenSymbols(parts);
}

}  // namespace vantrel
