#include "game/level/special/container_rules.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "engine/base/random.h"
#include "game/level/levels/reach.h"

namespace vantrel {

namespace {

constexpr Vec2i BoardStart{-7, -9}, BoardEnd{7, 8};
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

/// Counts what will never leave the board. What a curtain wants lies in front of it, and has to stay within
/// reach as well.
size_t CountLost(const TileBoard& board) {
    const bool hangsCurtain = CountTiles(board.Tiles(), SpecialTileType::Curtains) > 0;
    return FindOutOfReach(board).size() +
           (hangsCurtain ? FindOutOfReach(board, {SpecialTileType::Curtains}).size() : 0);
}

/// Lays tiles where they are in nobody's way.
void LayAside(TileBoard& board, const std::vector<TilePtr>& tiles, const GameplayTileData& bag) {
    int column = 1000;
    for (const TilePtr& tile : tiles) {
        tile->Position = {column += 10, 0};
        Lay(board, tile, bag);
    }
}

/// Lays a tile beside the bag and beside those thrown before, as long as there is room; where there is none
/// at all, where the bag was.
void Throw(TileBoard& board, const TilePtr& tile, const GameplayTileData& bag,
           std::span<const TilePtr> thrown, Random& random) {
    const auto overlaps = [&tile](const TilePtr& other) { return TileBoard::TileOverlaps(*tile, *other); };
    const auto isForbidden = [&](const TilePtr& other) {
        return KindOf(other->SpecialTileType).MustLieOpen && overlaps(other);
    };
    for (int attempt = 0; attempt < MaxFindRepeats; ++attempt) {
        const Vec2i cell = bag.Position + GetRandomPositionOffset(random), last = BoardEnd - tile->TileSize;
        tile->Position = {std::clamp(cell.x, BoardStart.x, last.x), std::clamp(cell.y, BoardStart.y, last.y)};
        const bool isCrowded = TileBoard::TileOverlaps(*tile, bag) || std::ranges::any_of(thrown, overlaps);
        if (std::ranges::any_of(board.Tiles(), isForbidden) || (isCrowded && attempt < FindPositionRepeats))
            continue;
        return Lay(board, tile, bag);
    }
    tile->Position = bag.Position;
    Lay(board, tile, bag);
}

}  // namespace

bool CanOpenBag(const GameplayTileData& bag) {
    return bag.SpecialTileType == SpecialTileType::GoodyBag && bag.State == TileItemState::Exposed &&
           !bag.HasLockedEffect();
}

/// Throws the bag's tiles onto the board. None lands where it would make a tile unreachable for good, such as
/// ice on the fires that could melt it. Tiles that have yet to land count as well: one key opens either of
/// two locks, but not both.
std::vector<TilePtr> UnpackGoodyBag(TileBoard& board, const TilePtr& bag, Random& random) {
    constexpr int mostThrows = 30, highest = 1'000'000;
    board.Remove(*bag);
    const std::vector<TilePtr> tiles = std::exchange(bag->GoodyBagTileDatas, {});
    LayAside(board, tiles, *bag);
    const bool canBlock = std::ranges::any_of(tiles, [](const TilePtr& tile) { return Blocks(*tile); });
    const size_t fewest = canBlock ? CountLost(board) : 0;
    // Keys open the highest lock first, and at worst that is one of these.
    for (const TilePtr& tile : tiles) tile->Layer = highest;
    for (size_t i = 0; i < tiles.size(); ++i) {
        int throws = 0;
        do {
            board.Remove(*tiles[i]);
            Throw(board, tiles[i], *bag, std::span(tiles).first(i), random);
        } while (Blocks(*tiles[i]) && ++throws < mostThrows && CountLost(board) > fewest);
    }
    return tiles;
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
