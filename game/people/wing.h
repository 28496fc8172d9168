#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenFriends(Parts& parts);
void OpenProfile(Parts& parts);
void OpenRanks(Parts& parts);
void OpenRun(Parts& parts);
void OpenSupport(Parts& parts);

inline void OpenPeople(Parts& parts) {
    OpenFriends(parts);
    OpenProfile(parts);
    OpenRanks(parts);
    OpenRun(parts);
    OpenSupport(parts);
}

}  // namespace vantrel
