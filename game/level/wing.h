#pragma once

namespace vantrel {

class Parts;

// What each room of the wing is made of stands in its room.cpp.
void OpenBoost(Parts& parts);
void OpenBuilder(Parts& parts);
void OpenDifficulty(Parts& parts);
void OpenLevelScreen(Parts& parts);
void OpenOutcome(Parts& parts);
void OpenPlay(Parts& parts);
void OpenProgress(Parts& parts);
void OpenSpecialTiles(Parts& parts);

inline void OpenLevel(Parts& parts) {
    OpenBoost(parts);
    OpenBuilder(parts);
    OpenDifficulty(parts);
    OpenLevelScreen(parts);
    OpenOutcome(parts);
    OpenPlay(parts);
    OpenProgress(parts);
    OpenSpecialTiles(parts);
}

}  // namespace vantrel
