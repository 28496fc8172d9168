#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenCollection(Parts& parts);
void OpenGarden(Parts& parts);
void OpenMenu(Parts& parts);
void OpenOnboarding(Parts& parts);
void OpenPath(Parts& parts);
void OpenQuest(Parts& parts);
void OpenLobbyScreen(Parts& parts);
void OpenSettings(Parts& parts);

inline void OpenLobby(Parts& parts) {
    OpenCollection(parts);
    OpenGarden(parts);
    OpenMenu(parts);
    OpenOnboarding(parts);
    OpenPath(parts);
    OpenQuest(parts);
    OpenLobbyScreen(parts);
    OpenSettings(parts);
}

}  // namespace vantrel
