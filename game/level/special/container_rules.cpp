#include "game/level/special/container_rules.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/random.h"

namespace vantrel {

namespace {

constexpr Vec2i BoardStart{-7, -9}, BoardEnd{7, 8};
constexpr int FindPositionRepeats = 100, MaxFindRepeats = 1000;

Vec2i GetRandomPositionOffset(Random& random) {
    const float angle = random.Range(0.0f, 2 * std::numbers::pi_v<float>);
    const auto distance = static_cast<float>(random.Range(2, 6));
    return {static_cast<int>(distance * std::cos(angle)), static_cast<int>(distance * std::sin(angle))};
}

/// Beside the bag and beside those thrown before, as long as there is room; where there is none at all, where
/// the bag was.
Vec2i GetRandomPosition(const TileBoard& board, const GameplayTileData& bag,
                        const std::vector<TilePtr>& thrown, TileData tile, Random& random) {
    const auto overlaps = [&tile](const TilePtr& other) { return TileBoard::TileOverlaps(tile, *other); };
    for (int attempt = 0; attempt < MaxFindRepeats; ++attempt) {
        const Vec2i cell = bag.Position + GetRandomPositionOffset(random), last = BoardEnd - tile.TileSize;
        tile.Position = {std::clamp(cell.x, BoardStart.x, last.x), std::clamp(cell.y, BoardStart.y, last.y)};
        const bool isBlocked = std::ranges::any_of(board.Tiles(), [&](const TilePtr& other) {
            return KindOf(other->SpecialTileType).MustLieOpen && overlaps(other);
        });
        const bool isCrowded = TileBoard::TileOverlaps(tile, bag) || std::ranges::any_of(thrown, overlaps);
        if (!isBlocked && (!isCrowded || attempt >= FindPositionRepeats)) return tile.Position;
    }
    return bag.Position;
}

/// On top of what is there, and never behind what has held it.
void Lay(TileBoard& board, const TilePtr& tile, const GameplayTileData& container) {
    board.Add(tile, false);
    tile->Layer = std::max(tile->Layer, container.Layer);
}

}  // namespace

bool CanOpenBag(const GameplayTileData& bag) {
    return bag.SpecialTileType == SpecialTileType::GoodyBag && bag.State == TileItemState::Exposed &&
           !bag.HasLockedEffect();
}

std::vector<TilePtr> UnpackGoodyBag(TileBoard& board, const TilePtr& bag, Random& random) {
    board.Remove(*bag);
    std::vector<TilePtr> thrown;
    for (const TilePtr& tile : std::exchange(bag->GoodyBagTileDatas, {})) {
        tile->Position = GetRandomPosition(board, *bag, thrown, *tile, random);
        thrown.push_back(tile);
    }
    for (const TilePtr& tile : thrown) Lay(board, tile, *bag);
    return thrown;
}

TilePtr ReleaseTile(TileBoard& board, GameplayTileData& box, Random& random) {
    std::vector<TilePtr>& held = box.GoodyBagTileDatas;
    if (box.SpecialTileType != SpecialTileType::MagicBox || box.State != TileItemState::Exposed ||
        box.HasLockedEffect() || held.empty())
        return nullptr;
    const TileData mouth = MouthOf(box);
    const auto isInTheWay = [&](const TilePtr& tile) {
        return TileBoard::TileOverlaps(mouth, *tile) && !board.IsBuriedUnder(*tile, box);
    };
    if (std::ranges::any_of(board.Tiles(), isInTheWay)) return nullptr;
    const auto next = held.begin() + random.Range(0, static_cast<int>(held.size()));
    const TilePtr tile = *next;
    held.erase(next);
    tile->Position = mouth.Position;
    tile->TileSize = mouth.TileSize;
    Lay(board, tile, box);
    return tile;
}

}  // namespace vantrel
