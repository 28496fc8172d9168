#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenStart(Parts& parts);
void OpenTesters(Parts& parts);

inline void OpenShell(Parts& parts) {
    OpenStart(parts);
    OpenTesters(parts);
}

}  // namespace vantrel
