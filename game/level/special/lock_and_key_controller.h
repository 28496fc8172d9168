#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Locks and keys: a key that comes free flies to a lock of its colour by itself, and both leave the board.
class LockAndKeyController : public TileFamily {
public:
    explicit LockAndKeyController(const PlayedBoard& field);

    void Initialize() override;

private:
    void ActivateSoon(TileItemView& tile);
    void ActivateKey(TileItemView& key);
    void OpenLock(TileItemView& lock);
};

}  // namespace vantrel
