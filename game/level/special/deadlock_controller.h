#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Keeps a player from being stuck. When nothing has moved for a while and no touch leads on, whatever is in
/// the way gives way, and what is left over in the rack leaves. It tells the log, since a sound level never
/// needs it.
class DeadlockController : public TileFamily {
public:
    explicit DeadlockController(const PlayedBoard& field);

    void Initialize() override { LookAgainLater(); }
    void OnContinue() override { LookAgainLater(); }

private:
    /// Whether the player can still do something that leads on: a finger decides, whatever the rules say.
    bool IsWayOpen() const;
    void LookAgainLater();
    void OpenWhenAtRest();
    void OpenTheWay();

    int _changes = 0;
};

}  // namespace vantrel
