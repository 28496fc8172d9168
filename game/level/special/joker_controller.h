#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

class CloverController;

/// Shows what a joker has become, and sends another tile with that icon away in the same moment, so that all
/// still come in threes. What it becomes is the rack's rule. Jokers that nobody needed become
/// clovers in the end.
class JokerController : public TileFamily {
public:
    JokerController(const PlayedBoard& field, CloverController& clovers);

    void Initialize() override;
    /// Whether a joker's face has yet to be shown. Until then it matches nothing.
    bool IsBusy() const override;

private:
    void RevealThoseAtRest();
    void ActivateMatchingJoker(TileItemView& joker);
    void RemoveDuplicates();
    void DiscardTheLast();

    CloverController& _clovers;
    std::vector<TileType> _tooMany;  ///< icons of which a tile has yet to leave for a joker
};

}  // namespace vantrel
