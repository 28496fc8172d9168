#include "game/level/levels/reach.h"

#include <algorithm>

#include "engine/base/contains.h"

namespace vantrel {

namespace {

using enum SpecialTileType;

/// How many of its tiles a container shows at once. The others wait until one of these has left.
int PlacesOf(const GameplayTileData& container) {
    const Vec2i size = container.TileSize;
    return container.SpecialTileType == Conveyor ? std::max(size.x, size.y) / TileSize.x : 1;
}

bool LiesOn(const GameplayTileData& upper, const GameplayTileData& lower) {
    const bool isHigher =
        upper.EffectiveLayer() > lower.EffectiveLayer() ||
        (upper.EffectiveLayer() == lower.EffectiveLayer() && lower.Stacked && !upper.Stacked);
    return isHigher && !upper.IsMember() && TileBoard::TileOverlaps(upper, lower);
}

/// Whether these two give their tiles to the same place.
bool ShareTheirMouth(const GameplayTileData& a, const GameplayTileData& b) {
    return a.SpecialTileType == MagicBox && b.SpecialTileType == MagicBox &&
           TileBoard::TileOverlaps(MouthOf(a), MouthOf(b));
}

/// Plays a board in mind, as somebody would who always does the right thing: whatever can leave leaves, again
/// and again, until nothing is left or nothing can.
class ReachFinder {
public:
    ReachFinder(const TileBoard& board, const std::vector<SpecialTileType>& staying);

    std::set<TilePtr> FindRest();

private:
    struct Place {
        TilePtr tile;
        Place* container = nullptr;   ///< what holds or carries it
        std::vector<Place*> held;     ///< what it holds or carries
        std::vector<Place*> above;    ///< has to leave before it lies open
        std::vector<Place*> tied;     ///< has to lie open before it can be taken
        std::vector<Place*> inFront;  ///< of a box: has to leave before it gives its tiles
        bool isOpen = false, hasLeft = false;
    };

    void FindAbove(Place& place);
    void FindTied(Place& place);

    template <class Condition>
    int Count(Condition condition) const {
        return static_cast<int>(std::ranges::count_if(_places, condition));
    }
    bool IsAnyLeft(SpecialTileType kind) const {
        return Count([kind](const Place& p) { return p.tile->SpecialTileType == kind && !p.hasLeft; }) > 0;
    }
    static bool HaveLeft(const std::vector<Place*>& places) {
        return std::ranges::all_of(places, &Place::hasLeft);
    }
    bool IsFrozen(const Place& place) const;
    bool ComesOut(const Place& place) const;
    /// Whether it would stay where it is even if it lay open.
    bool IsKept(const Place& place) const;
    bool IsLockClosed(const GameplayTileData& lock) const;
    bool IsNight(const Place& place) const;

    const TileBoard& _board;
    const std::vector<SpecialTileType>& _staying;
    const std::vector<std::vector<TilePtr>> _nights;
    std::vector<Place> _places;
};

ReachFinder::ReachFinder(const TileBoard& board, const std::vector<SpecialTileType>& staying)
    : _board(board), _staying(staying), _nights(BuildLockChains(board)) {
    for (const TilePtr& tile : board.Tiles()) _places.push_back({tile});
    for (const TilePtr& tile : board.Tiles()) {
        for (const TilePtr& held : tile->GoodyBagTileDatas) _places.push_back({held});
    }
    size_t next = board.Tiles().size();
    for (size_t i = 0; i < board.Tiles().size(); ++i) {
        Place& place = _places[i];
        const auto hold = [&place](Place& held) {
            held.container = &place;
            place.held.push_back(&held);
        };
        for (size_t held = place.tile->GoodyBagTileDatas.size(); held > 0; --held) hold(_places[next++]);
        for (size_t j = 0; j < board.Tiles().size() && !place.tile->CarriedTiles.empty(); ++j) {
            if (Contains(place.tile->CarriedTiles, _places[j].tile->Id)) hold(_places[j]);
        }
        FindAbove(place);
        if (!board.FindConnected(*place.tile).empty()) FindTied(place);
    }
}

void ReachFinder::FindAbove(Place& place) {
    const GameplayTileData& tile = *place.tile;
    const bool isBox = tile.SpecialTileType == MagicBox;
    for (size_t i = 0; i < _board.Tiles().size(); ++i) {
        Place& other = _places[i];
        if (&other == &place) continue;
        if (LiesOn(*other.tile, tile)) place.above.push_back(&other);
        if (isBox && IsInTheWay(_board, *other.tile, tile)) place.inFront.push_back(&other);
    }
}

void ReachFinder::FindTied(Place& place) {
    const std::vector<const GameplayTileData*> tied = _board.FindTied(*place.tile);
    for (size_t i = 0; i < _board.Tiles().size(); ++i) {
        if (Contains(tied, _places[i].tile.get())) place.tied.push_back(&_places[i]);
    }
}

bool ReachFinder::IsFrozen(const Place& place) const {
    return place.tile->HasSpecialTileEffect(SpecialTileEffect::Frozen) &&
           (Contains(_staying, Frozen) || IsAnyLeft(Fire));
}

/// Whether its container lets it out. Those that can't be taken yet may all come first and stand in its way.
bool ReachFinder::ComesOut(const Place& place) const {
    const Place& container = *place.container;
    if (container.tile->SpecialTileType == GoodyBag) return container.hasLeft;
    if (!container.isOpen || IsFrozen(container) || !HaveLeft(container.inFront)) return false;
    const int kept = Count([&](const Place& other) {
        const bool isRival =
            other.container && &other != &place && !other.hasLeft &&
            (other.container == &container || ShareTheirMouth(*other.container->tile, *container.tile));
        return isRival && IsKept(other);
    });
    return kept < PlacesOf(*container.tile);
}

bool ReachFinder::IsKept(const Place& place) const {
    const GameplayTileData& tile = *place.tile;
    if (Contains(_staying, tile.SpecialTileType) || IsFrozen(place)) return true;
    switch (tile.SpecialTileType) {
        case Barrier:
            return IsAnyLeft(Bomb);
        case Lock:
            return IsLockClosed(tile);
        case Key:
            return Count([&tile](const Place& other) {
                       return other.tile->SpecialTileType == Lock && (!other.container || other.isOpen) &&
                              other.tile->SpecialTileVariation == tile.SpecialTileVariation;
                   }) == 0;
        case TickerBlock:
        case TickerBlockClock:
            return IsNight(place);
        case MagicBox:
        case Conveyor:
        case Escalator:
            return !HaveLeft(place.held);
        case Curtains:  // nothing shows which icons open it
        case Gift:      // nobody expects it there
            return place.container;
        default:
            return KindOf(tile.SpecialTileType).Touch == TileTouch::Nothing;
    }
}

/// Keys open the highest lock first, and any of those at the same height.
bool ReachFinder::IsLockClosed(const GameplayTileData& lock) const {
    const auto isOfColour = [&lock](const Place& place, SpecialTileType kind) {
        return place.tile->SpecialTileType == kind &&
               place.tile->SpecialTileVariation == lock.SpecialTileVariation;
    };
    const int keys = Count([&](const Place& place) { return isOfColour(place, Key) && place.hasLeft; });
    const int before = Count([&](const Place& place) {
        return isOfColour(place, Lock) && (!place.container || place.isOpen) &&
               place.tile->EffectiveLayer() >= lock.EffectiveLayer();
    });
    return lock.SpecialTileVariation != ChosenLock && keys < before;
}

/// A lantern goes out after so many moves, and the night around it leaves with it.
bool ReachFinder::IsNight(const Place& place) const {
    // In a bag or a box it sees no moves, and all others may have gone when it comes out.
    const Place* holder =
        place.container && place.container->tile->CarriedTiles.empty() ? place.container : nullptr;
    const int moves = Count([holder](const Place& other) {
        const SpecialTileType kind = other.tile->SpecialTileType;
        const TileTouch touch = KindOf(kind).Touch;
        const bool isSeen =
            !holder || (other.container == holder && holder->tile->SpecialTileType == GoodyBag);
        return other.hasLeft && isSeen && kind != Glass &&
               (touch == TileTouch::Takes || touch == TileTouch::Opens);
    });
    const auto isLit = [moves](const GameplayTileData& lantern) {
        return moves < std::max(lantern.SpecialTileVariation, 1);
    };
    if (place.tile->SpecialTileType == TickerBlockClock) return isLit(*place.tile);
    // What comes out of something may land anywhere, and a belt carries its lanterns away from their night.
    return place.container || std::ranges::none_of(_nights, [&](const std::vector<TilePtr>& night) {
               return Contains(night, place.tile) && !night[0]->IsConveyorTile && !isLit(*night[0]);
           });
}

std::set<TilePtr> ReachFinder::FindRest() {
    for (bool isOver = false; !isOver;) {
        isOver = true;
        for (Place& place : _places) {
            const bool wasOpen = place.isOpen;
            place.isOpen = wasOpen || (place.container ? ComesOut(place) : HaveLeft(place.above));
            if (place.isOpen != wasOpen) isOver = false;
            if (place.hasLeft || !place.isOpen || IsKept(place)) continue;
            place.hasLeft = std::ranges::all_of(place.tied, &Place::isOpen);
            if (place.hasLeft) isOver = false;
        }
    }
    std::set<TilePtr> rest;
    for (const Place& place : _places) {
        if (!place.hasLeft) rest.insert(place.tile);
    }
    return rest;
}

}  // namespace

std::set<TilePtr> FindOutOfReach(const TileBoard& board, const std::vector<SpecialTileType>& staying) {
    return ReachFinder(board, staying).FindRest();
}

bool IsInTheWay(const TileBoard& board, const GameplayTileData& tile, const GameplayTileData& box) {
    return TileBoard::TileOverlaps(MouthOf(box), tile) && !board.IsBuriedUnder(tile, box);
}

std::vector<std::vector<TilePtr>> BuildLockChains(const TileBoard& board) {
    std::vector<TilePtr> free;
    std::ranges::copy_if(board.Tiles(), std::back_inserter(free),
                         [](const TilePtr& tile) { return tile->SpecialTileType == TickerBlock; });
    std::vector<std::vector<TilePtr>> groups;
    for (const TilePtr& clock : board.Tiles()) {
        if (clock->SpecialTileType != TickerBlockClock) continue;
        std::vector<TilePtr>& group = groups.emplace_back(1, clock);
        for (size_t i = 0; i < group.size(); ++i) {
            const TilePtr tile = group[i];
            const auto joined = std::stable_partition(free.begin(), free.end(), [&](const TilePtr& other) {
                return !TileBoard::IsAdjacentTile(*tile, *other);
            });
            group.insert(group.end(), joined, free.end());
            free.erase(joined, free.end());
        }
    }
    return groups;
}

}  // namespace vantrel
