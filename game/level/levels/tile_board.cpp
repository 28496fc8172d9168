#include "game/level/levels/tile_board.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "engine/base/contains.h"

namespace vantrel {

namespace {

constexpr int64_t Lowest = std::numeric_limits<int>::min();

Vec2i SizeOf(const TileData& tile) { return tile.TileSize == Vec2i{} ? TileSize : tile.TileSize; }

/// Whether the second lies directly below the first and touches it.
bool AreTilesNeighbors(const TileData& a, const TileData& b) {
    return std::abs(a.Position.x - b.Position.x) < TileSize.x && a.Position.y - b.Position.y == TileSize.y;
}

/// Piles, belts and puzzle pieces keep the layers that they have.
bool KeepsItsLayer(const GameplayTileData& tile) {
    return (tile.Stacked && tile.SpecialTileType != SpecialTileType::Escalator) || tile.IsConveyorTile ||
           tile.SpecialTileType == SpecialTileType::Puzzle;
}

/// A flying tile has its place already, but until it lies there, it covers nothing.
bool IsFlying(const GameplayTileData& tile) { return tile.State == TileItemState::MovingBoard; }

bool CountsForLayers(const GameplayTileData& tile) {
    return !tile.IsMember() && tile.SpecialTileType != SpecialTileType::Puzzle;
}

/// How many layers a tile needs to lie on one below it, besides the next: lower rows are drawn later.
int RowsAbove(const TileData& tile, const TileData& below) {
    return std::max(tile.Position.y - below.Position.y, 0);
}

}  // namespace

TileBoard::TileBoard(const GameplayBoard& board) : _tiles(board.TilesList) {
    RecalculateLayers();
    RecalculateExposed();
}

bool TileBoard::TileOverlaps(const TileData& a, const TileData& b) {
    if (a.Position == b.Position) return true;
    const Vec2i sizeA = SizeOf(a), sizeB = SizeOf(b);
    return b.Position.x < a.Position.x + sizeA.x && a.Position.x < b.Position.x + sizeB.x &&
           b.Position.y < a.Position.y + sizeA.y && a.Position.y < b.Position.y + sizeB.y;
}

bool TileBoard::IsAdjacentTile(const TileData& a, const TileData& b) {
    const int left = std::max(a.Position.x, b.Position.x), bottom = std::max(a.Position.y, b.Position.y);
    const int right = std::min(a.Position.x + a.TileSize.x, b.Position.x + b.TileSize.x);
    const int top = std::min(a.Position.y + a.TileSize.y, b.Position.y + b.TileSize.y);
    return (left == right && bottom < top) || (bottom == top && left < right);
}

void TileBoard::RecalculateLayers() {
    int64_t top = -1;
    for (const TilePtr& tile : _tiles) top = std::max(top, tile->EffectiveLayer());
    ++top;
    for (const TilePtr& tile : _tiles) {
        if (!KeepsItsLayer(*tile)) tile->Layer = static_cast<int>(top);
    }
    for (size_t i = _tiles.size(); i-- > 0;) {
        GameplayTileData& tile = *_tiles[i];
        if (KeepsItsLayer(tile)) continue;
        int64_t layer = top;
        bool isCovered = false;
        for (size_t later = i + 1; later < _tiles.size(); ++later) {
            const GameplayTileData& above = *_tiles[later];
            if (!CountsForLayers(above) || !TileOverlaps(tile, above)) continue;
            isCovered = true;
            if (above.EffectiveLayer() <= layer) layer = above.EffectiveLayer() - above.TileSize.y;
        }
        if (isCovered) tile.Layer = static_cast<int>(layer - 1);
    }
    LayerFixPass();
    LiftSunkenTiles();
}

/// Piles keep their layers, so what was drawn on one can have slipped between its tiles.
void TileBoard::LiftSunkenTiles() {
    for (size_t i = 0; i < _tiles.size(); ++i) {
        GameplayTileData& tile = *_tiles[i];
        if (!CountsForLayers(tile)) continue;
        for (size_t j = 0; j < i; ++j) {
            const int64_t missing =
                _tiles[j]->EffectiveLayer() + 1 + RowsAbove(tile, *_tiles[j]) - tile.EffectiveLayer();
            if (missing > 0 && CountsForLayers(*_tiles[j]) && TileOverlaps(tile, *_tiles[j]))
                tile.Layer += static_cast<int>(missing);
        }
    }
}

/// Tiles that stand next to each other share a layer where nothing speaks against it, so that rows look even.
void TileBoard::LayerFixPass() {
    std::vector<int64_t> neighbours;
    for (size_t i = 0; i < _tiles.size(); ++i) {
        GameplayTileData& tile = *_tiles[i];
        if (KeepsItsLayer(tile)) continue;
        int64_t minimum = Lowest;
        neighbours.clear();
        for (size_t j = 0; j < _tiles.size(); ++j) {
            const GameplayTileData& other = *_tiles[j];
            if (i == j || !CountsForLayers(other)) continue;
            if (j < i && TileOverlaps(tile, other)) minimum = std::max(minimum, other.EffectiveLayer());
            if (AreTilesNeighbors(tile, other)) neighbours.push_back(other.EffectiveLayer());
        }
        std::ranges::sort(neighbours);
        const auto acceptable = std::ranges::upper_bound(neighbours, minimum);
        if (acceptable != neighbours.end() && *acceptable < tile.EffectiveLayer())
            tile.Layer = static_cast<int>(*acceptable);
    }
}

int TileBoard::GetTileLayer(const GameplayTileData& tile) const {
    int64_t top = Lowest;
    for (const TilePtr& other : _tiles) {
        if (other->Id == tile.Id || !TileOverlaps(*other, tile)) continue;
        top = std::max(
            top, other->EffectiveLayer() + std::max(other->TileSize.y - TileSize.y, RowsAbove(tile, *other)));
    }
    return static_cast<int>(top + 1);
}

void TileBoard::Add(const TilePtr& tile, bool useLayerFromTile) {
    const bool hasRoom =
        useLayerFromTile && std::ranges::none_of(_tiles, [&](const TilePtr& other) {
            return other->EffectiveLayer() >= tile->EffectiveLayer() && TileOverlaps(*other, *tile);
        });
    if (!hasRoom) tile->Layer = GetTileLayer(*tile);
    tile->State = TileItemState::Undefined;
    _tiles.push_back(tile);
}

bool TileBoard::Remove(const GameplayTileData& tile) {
    const auto found =
        std::ranges::find_if(_tiles, [&](const TilePtr& other) { return other.get() == &tile; });
    if (found == _tiles.end()) return false;
    const TilePtr removed = *found;
    _tiles.erase(found);
    if (removed->IsMember()) LeaveCarrier(*removed);
    Untie(*removed);
    return true;
}

void TileBoard::Untie(GameplayTileData& tile) {
    tile.Connections.clear();
    for (const TilePtr& other : _tiles) std::erase(other->Connections, tile.Id);
}

Move TileBoard::MoveWith(const GameplayTileData& tile) const {
    Move move{tile, {}, {}, FindConnected(tile)};
    const bool isHere =
        std::ranges::any_of(_tiles, [&](const TilePtr& other) { return other.get() == &tile; });
    if (isHere) move.beside = FindBeside(tile);
    const std::vector<const GameplayTileData*> pulled = FollowRopes(
        tile, [](const GameplayTileData& other) { return !other.HasLockedEffect(); });  // nobody pulls those
    for (const TilePtr& other : _tiles) {
        if (other->IsOpen() && !Contains(pulled, other.get())) move.open.push_back(other);
    }
    return move;
}

std::vector<TilePtr> TileBoard::FindBeside(const GameplayTileData& tile) const {
    std::vector<TilePtr> beside;
    std::ranges::copy_if(_tiles, std::back_inserter(beside), [&](const TilePtr& other) {
        return other.get() != &tile && IsAdjacentTile(RoomOf(*other), RoomOf(tile));
    });
    return beside;
}

const GameplayTileData& TileBoard::RoomOf(const GameplayTileData& tile) const {
    if (!tile.IsEscalatorTile) return tile;
    const auto escalator = std::ranges::find_if(_tiles, [&](const TilePtr& other) {
        const std::vector<int>& carried = other->CarriedTiles;
        return Contains(carried, tile.Id);
    });
    return escalator == _tiles.end() ? tile : **escalator;
}

std::vector<const GameplayTileData*> TileBoard::FollowRopes(const GameplayTileData& tile,
                                                            bool (*isPassed)(const GameplayTileData&)) const {
    std::vector<const GameplayTileData*> found{&tile};
    for (size_t i = 0; i < found.size(); ++i) {
        for (const TilePtr& next : FindConnected(*found[i])) {
            if (isPassed(*next) && !Contains(found, next.get())) found.push_back(next.get());
        }
    }
    return found;
}

std::vector<const GameplayTileData*> TileBoard::FindTied(const GameplayTileData& tile) const {
    std::vector<const GameplayTileData*> tied =
        FollowRopes(tile, [](const GameplayTileData&) { return true; });
    // All tiles of a pile hang on its ropes, and only the uppermost one can lie open.
    std::erase_if(tied, [this](const GameplayTileData* lower) {
        return std::ranges::any_of(_tiles, [lower](const TilePtr& other) {
            return lower->Stacked && other->Stacked && other->Position == lower->Position &&
                   other->StackLayer > lower->StackLayer;
        });
    });
    return tied;
}

void TileBoard::LeaveCarrier(GameplayTileData& tile) {
    tile.IsConveyorTile = tile.IsEscalatorTile = tile.Stacked = false;
    const auto carrier = std::ranges::find_if(
        _tiles, [&](const TilePtr& other) { return std::erase(other->CarriedTiles, tile.Id) > 0; });
    if (carrier != _tiles.end() && (*carrier)->CarriedTiles.empty()) _tiles.erase(carrier);
}

void TileBoard::ArrangeCarried(const GameplayTileData& carrier) {
    const int count = static_cast<int>(carrier.CarriedTiles.size());
    for (int i = 0; i < count; ++i) {
        const int id = carrier.CarriedTiles[static_cast<size_t>(i)];
        const auto found =
            std::ranges::find_if(_tiles, [id](const TilePtr& other) { return other->Id == id; });
        if (found == _tiles.end()) continue;
        const TilePtr tile = *found;
        tile->Layer = carrier.Layer + 1;
        if (tile->IsEscalatorTile) {
            tile->StackLayer = i;
            tile->StackSize = count;
            SetState(tile, i + 1 == count);
        } else {
            tile->Position = PlaceOnConveyor(carrier, i);
            SetState(tile, TileOverlaps(carrier, *tile));
        }
    }
}

/// Whatever is higher covers it. Of two at the same height neither does, but a single tile covers one of a
/// pile.
bool TileBoard::IsCovered(const GameplayTileData& tile, size_t count) const {
    const int64_t layer = tile.EffectiveLayer();
    const GameplayTileData* beside = nullptr;
    for (size_t i = std::min(count, _tiles.size()); i-- > 0;) {  // what lies on top covers most of them
        const GameplayTileData& other = *_tiles[i];
        if (other.EffectiveLayer() < layer || &other == &tile || other.IsMember() || IsFlying(other))
            continue;
        if (!TileOverlaps(tile, other)) continue;
        if (other.EffectiveLayer() > layer) return true;
        beside = &other;
    }
    return beside && tile.Stacked && !beside->Stacked;
}

void TileBoard::SetState(const TilePtr& tile, bool isExposed) {
    const TileItemState state = isExposed ? TileItemState::Exposed : TileItemState::Unavailable;
    if (tile->State == state) return;
    tile->State = state;
    OnItemStateChange.Raise(*tile);
}

void TileBoard::RecalculateExposed() {
    const size_t count = _tiles.size();  // a listener may add tiles; they wait for the next time
    for (size_t i = 0; i < count && i < _tiles.size(); ++i) {
        const TilePtr tile = _tiles[i];
        if (tile->IsMember() || IsFlying(*tile)) continue;
        SetState(tile, !IsCovered(*tile, count));
        if (!tile->CarriedTiles.empty()) ArrangeCarried(*tile);
    }
    OnRecalculatedExposedTiles.Raise();
}

bool TileBoard::OnlyJokersLeft() const {
    return std::ranges::all_of(_tiles, [](const TilePtr& tile) {
        return tile->SpecialTileType == SpecialTileType::Joker ||
               tile->SpecialTileType == SpecialTileType::Conveyor;
    });
}

std::vector<TilePtr> TileBoard::GetExposedOnly() const {
    std::vector<TilePtr> exposed;
    std::ranges::copy_if(_tiles, std::back_inserter(exposed),
                         [](const TilePtr& tile) { return tile->State == TileItemState::Exposed; });
    return exposed;
}

std::vector<TilePtr> TileBoard::GetTopTwoLayersTiles() const {
    const auto blocks = [](const GameplayTileData& tile) {
        return tile.SpecialTileType == SpecialTileType::Barrier ||
               tile.SpecialTileType == SpecialTileType::Lock ||
               tile.HasSpecialTileEffect(SpecialTileEffect::Frozen);
    };
    std::vector<TilePtr> reachable;
    for (const TilePtr& tile : _tiles) {
        const bool isHidden = std::ranges::any_of(_tiles, [&](const TilePtr& other) {
            if (other == tile || other->IsConveyorTile) return false;
            return blocks(*other) ||
                   (other->State != TileItemState::Exposed &&
                    other->EffectiveLayer() > tile->EffectiveLayer() && TileOverlaps(*tile, *other));
        });
        if (tile->State == TileItemState::Exposed || (!tile->IsConveyorTile && !isHidden))
            reachable.push_back(tile);
    }
    return reachable;
}

bool TileBoard::IsBuriedUnder(const GameplayTileData& tile, const GameplayTileData& cover) const {
    std::vector<const GameplayTileData*> above{&tile};
    for (size_t i = 0; i < above.size(); ++i) {
        const GameplayTileData& lower = *above[i];
        if (&lower == &cover) return true;
        for (const TilePtr& other : _tiles) {
            if (other->EffectiveLayer() > lower.EffectiveLayer() && TileOverlaps(lower, *other) &&
                !Contains(above, other.get()))
                above.push_back(other.get());
        }
    }
    return false;
}

std::vector<TilePtr> TileBoard::FindConnected(const GameplayTileData& tile) const {
    const auto names = [](const GameplayTileData& from, const GameplayTileData& to) {
        return Contains(from.Connections, to.Id);
    };
    std::vector<TilePtr> connected;
    std::ranges::copy_if(_tiles, std::back_inserter(connected), [&](const TilePtr& other) {
        return other.get() != &tile && (names(tile, *other) || names(*other, tile));
    });
    return connected;
}

}  // namespace vantrel
