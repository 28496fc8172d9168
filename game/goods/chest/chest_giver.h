#pragma once

#include <string>

#include "engine/records/value.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// A feature that wants to know what becomes of the chests it gives. One may wait into a later run of the
/// game, so it remembers its giver by name.
class IChestGiver {
public:
    virtual ~IChestGiver() = default;
    /// The name that is stored with the chest. It must not change.
    virtual std::string GiverName() const = 0;
    /// Called when an advertisement has doubled the chest. Saved together with what was doubled. `details` are
    /// those with which the chest was given.
    virtual void OnChestDoubled(const Value& details) = 0;
    /// Called when the player has got the chest, with what is in it now.
    virtual void OnChestReceived(const ChestItem& chest, const Value& details, bool isDoubled) = 0;
};

}  // namespace vantrel
