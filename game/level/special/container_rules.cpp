#include "game/level/special/container_rules.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/random.h"
#include "game/level/levels/reach.h"

namespace vantrel {

namespace {

constexpr Vec2i BoardStart{-7, -9}, BoardEnd{7, 8}, FarAway{1000, 1000};
constexpr int FindPositionRepeats = 100, MaxFindRepeats = 1000;

Vec2i GetRandomPositionOffset(Random& random) {
    const float angle = random.Range(0.0f, 2 * std::numbers::pi_v<float>);
    const auto distance = static_cast<float>(random.Range(2, 6));
    return {static_cast<int>(distance * std::cos(angle)), static_cast<int>(distance * std::sin(angle))};
}

/// Lays a tile on top of what is there, and never behind what has held it.
void Lay(TileBoard& board, const TilePtr& tile, const GameplayTileData& container) {
    board.Add(tile, false);
    tile->Layer = std::max(tile->Layer, container.Layer);
}

/// Whether a touch can't take it away, so that nothing below it can be taken for a while.
bool Blocks(const GameplayTileData& tile) {
    const TileTouch touch = KindOf(tile.SpecialTileType).Touch;
    return tile.HasLockedEffect() || touch == TileTouch::Nothing || touch == TileTouch::Answers;
}

/// Lays a tile beside the bag and beside those thrown before, as long as there is room; where there is none
/// at all, where the bag was. It never covers what it waits for, such as ice the fires.
void Throw(TileBoard& board, const TilePtr& tile, const GameplayTileData& bag,
           const std::vector<TilePtr>& thrown, Random& random) {
    const auto overlaps = [&tile](const TilePtr& other) { return TileBoard::TileOverlaps(*tile, *other); };
    const auto isForbidden = [&](const TilePtr& other) {
        return KindOf(other->SpecialTileType).MustLieOpen && overlaps(other);
    };
    // What a curtain wants lies in front of it, and has to stay within reach as well.
    const auto countLost = [&] {
        return FindOutOfReach(board).size() + FindOutOfReach(board, {SpecialTileType::Curtains}).size();
    };
    size_t fewest = 0;
    if (Blocks(*tile)) {
        tile->Position = FarAway;
        Lay(board, tile, bag);
        fewest = countLost();
        board.Remove(*tile);
    }
    for (int attempt = 0; attempt < MaxFindRepeats; ++attempt) {
        const Vec2i cell = bag.Position + GetRandomPositionOffset(random), last = BoardEnd - tile->TileSize;
        tile->Position = {std::clamp(cell.x, BoardStart.x, last.x), std::clamp(cell.y, BoardStart.y, last.y)};
        const bool isCrowded = TileBoard::TileOverlaps(*tile, bag) || std::ranges::any_of(thrown, overlaps);
        if (std::ranges::any_of(board.Tiles(), isForbidden) || (isCrowded && attempt < FindPositionRepeats))
            continue;
        Lay(board, tile, bag);
        if (!Blocks(*tile) || countLost() <= fewest) return;
        board.Remove(*tile);
    }
    tile->Position = bag.Position;
    Lay(board, tile, bag);
}

}  // namespace

bool CanOpenBag(const GameplayTileData& bag) {
    return bag.SpecialTileType == SpecialTileType::GoodyBag && bag.State == TileItemState::Exposed &&
           !bag.HasLockedEffect();
}

std::vector<TilePtr> UnpackGoodyBag(TileBoard& board, const TilePtr& bag, Random& random) {
    board.Remove(*bag);
    std::vector<TilePtr> held = std::exchange(bag->GoodyBagTileDatas, {}), thrown;
    // What blocks comes last: by then, everything that it waits for lies there.
    std::ranges::stable_partition(held, [](const TilePtr& tile) { return !Blocks(*tile); });
    for (const TilePtr& tile : held) {
        Throw(board, tile, *bag, thrown, random);
        thrown.push_back(tile);
    }
    return thrown;
}

TilePtr ReleaseTile(TileBoard& board, GameplayTileData& box, Random& random) {
    std::vector<TilePtr>& held = box.GoodyBagTileDatas;
    if (box.SpecialTileType != SpecialTileType::MagicBox || box.State != TileItemState::Exposed ||
        box.HasLockedEffect() || held.empty())
        return nullptr;
    const auto isInTheWay = [&](const TilePtr& tile) { return IsInTheWay(board, *tile, box); };
    if (std::ranges::any_of(board.Tiles(), isInTheWay)) return nullptr;
    const TileData mouth = MouthOf(box);
    const auto next = held.begin() + random.Range(0, static_cast<int>(held.size()));
    const TilePtr tile = *next;
    held.erase(next);
    tile->Position = mouth.Position;
    tile->TileSize = mouth.TileSize;
    Lay(board, tile, box);
    return tile;
}

}  // namespace vantrel
