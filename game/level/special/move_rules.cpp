#include "game/level/special/move_rules.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

namespace {

template <class Condition>
std::vector<TilePtr> Choose(const std::vector<TilePtr>& tiles, Condition condition) {
    std::vector<TilePtr> chosen;
    std::ranges::copy_if(tiles, std::back_inserter(chosen),
                         [&](const TilePtr& tile) { return condition(*tile); });
    return chosen;
}

std::vector<TilePtr> FindSwitching(const TileBoard& board) {
    return Choose(board.Tiles(), [](const GameplayTileData& tile) {
        return tile.SpecialTileType == SpecialTileType::Switching;
    });
}

}  // namespace

std::vector<TilePtr> ProcessJumpingTiles(const TileBoard& board, const std::vector<TilePtr>& open) {
    const std::vector<TilePtr> jumping = Choose(
        open, [](const GameplayTileData& tile) { return tile.SpecialTileType == SpecialTileType::Jumping; });
    const bool canTakeAfterwards =
        std::ranges::any_of(jumping, [](const TilePtr& tile) { return !tile->Revealed; }) ||
        std::ranges::any_of(board.Tiles(),
                            [&](const TilePtr& tile) { return LeadsOn(*tile) && !Contains(jumping, tile); });
    if (!canTakeAfterwards) return {};
    for (const TilePtr& tile : jumping) tile->Revealed = !tile->Revealed;
    return jumping;
}

std::vector<TilePtr> WakeLastJumpingTiles(const TileBoard& board) {
    if (CanGoOn(board)) return {};
    return ProcessJumpingTiles(
        board, Choose(board.Tiles(), [](const GameplayTileData& tile) { return tile.IsOpen(); }));
}

std::vector<TilePtr> ProcessTickingTiles(const std::vector<TilePtr>& open) {
    const std::vector<TilePtr> ticking = Choose(open, [](const GameplayTileData& tile) {
        return tile.HasSpecialTileEffect(SpecialTileEffect::TickingBomb) && tile.TickingBombTaps > 0;
    });
    for (const TilePtr& tile : ticking) --tile->TickingBombTaps;
    return ticking;
}

std::vector<TilePtr> TryUpdateWaterTiles(const std::vector<TilePtr>& open) {
    const std::vector<TilePtr> drying = Choose(open, [](const GameplayTileData& tile) {
        return tile.HasSpecialTileEffect(SpecialTileEffect::Water);
    });
    for (const TilePtr& tile : drying) {
        if (--tile->WaterSteps <= 0) tile->RemoveSpecialTileEffect(SpecialTileEffect::Water);
    }
    return drying;
}

void ProcessEscalators(TileBoard& board, const std::vector<Vec2i>& settling) {
    for (const TilePtr& tile : board.Tiles()) {
        std::vector<int>& carried = tile->CarriedTiles;
        const bool isSettling = Contains(settling, tile->Position);
        if (tile->SpecialTileType != SpecialTileType::Escalator || isSettling || carried.empty()) continue;
        std::rotate(carried.begin(), carried.end() - 1, carried.end());
    }
    board.RecalculateExposed();
}

std::vector<TilePtr> ProcessSwitching(const TileBoard& board) {
    if (std::vector<TilePtr> alike = EndSwitching(board); !alike.empty()) return alike;
    const std::vector<TilePtr> ring = FindSwitching(board);
    if (ring.empty()) return ring;
    TileType last = ring.back()->TileType;
    for (const TilePtr& tile : ring) std::swap(tile->TileType, last);
    return ring;
}

std::vector<TilePtr> EndSwitching(const TileBoard& board) {
    const std::vector<TilePtr> ring = FindSwitching(board);
    const auto isLikeFirst = [&ring](const TilePtr& tile) { return tile->TileType == ring[0]->TileType; };
    if (!std::ranges::all_of(ring, isLikeFirst)) return {};
    for (const TilePtr& tile : ring) tile->MakeDefault();
    return ring;
}

}  // namespace vantrel
