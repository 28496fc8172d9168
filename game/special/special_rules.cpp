/*
 * Holds the rules of special tiles as functions on the tiles' data, without views. They decide
 * what can be taken or turned over, loosen chains near a taken tile, match keys with locks and
 * shorten curtains. Functions that change several tiles return those they changed, so that the
 * caller can show it. Chains and frost share one notion of being locked, on which the other rules
 * rest.
 */
#include "game/special/special_rules.h"

#include <algorithm>

#include "engine/base/random.h"

namespace vantrel {

namespace {

constexpr int ChosenLock = -1;  ///< a lock's colour once a key is on its way

bool IsChained(const TilePtr& tile) { return tile->HasEffect(SpecialTileEffect::Chain); }

// Level 2 becomes 1 and the chain holds; level 1 becomes 0 and it falls off.
void LoosenChain(GameplayTileData& tile, int level) {
    tile.BambooLockLevel = level;
    if (level <= 0) RemoveLockedEffect(tile, SpecialTileEffect::Chain);
}

}  // namespace

bool HasLockedEffect(const GameplayTileData& tile) {
    return tile.HasEffect(SpecialTileEffect::Chain) || tile.HasEffect(SpecialTileEffect::Frozen);
}

bool CanBeTaken(const GameplayTileData& tile) {
    const bool isTakenKind = tile.IsPlain() || tile.SpecialTileType == SpecialTileType::Fire;
    return isTakenKind && tile.State == TileItemState::Exposed && !HasLockedEffect(tile);
}

void RemoveLockedEffect(GameplayTileData& tile, SpecialTileEffect effect) {
    tile.RemoveEffect(effect);
    // Reckoned after the removal: a tile that was both chained and frozen stays fixed until the
    // second effect goes too.
    tile.IsFixed = !tile.IsPlain() || HasLockedEffect(tile);
}

std::vector<TilePtr> ProcessChains(const TileBoard& board, const GameplayTileData& taken) {
    std::vector<TilePtr> changed;
    for (const TilePtr& tile : board.Tiles()) {
        // A covered tile below the taken one is out of reach. One that is covered but on the same
        // layer or higher still loosens.
        const bool isBuried =
            tile->State != TileItemState::Exposed && tile->EffectiveLayer() < taken.EffectiveLayer();
        if (!IsChained(tile) || isBuried || !TileBoard::IsAdjacentTile(*tile, taken)) continue;
        LoosenChain(*tile, tile->BambooLockLevel - 1);
        changed.push_back(tile);
    }
    // If all remaining tiles are chained, none could be taken to loosen the others, so all chains
    // fall at once. On an empty board this holds as well, and the loop does nothing.
    if (!std::all_of(board.Tiles().begin(), board.Tiles().end(), IsChained)) return changed;
    for (const TilePtr& tile : board.Tiles()) {
        LoosenChain(*tile, 0);
        // A tile loosened in the first pass is already listed and must not be reported twice.
        if (std::find(changed.begin(), changed.end(), tile) == changed.end()) changed.push_back(tile);
    }
    return changed;
}

std::vector<TilePtr> FindFrozen(const TileBoard& board) {
    std::vector<TilePtr> frozen;
    for (const TilePtr& tile : board.Tiles()) {
        if (tile->HasEffect(SpecialTileEffect::Frozen)) frozen.push_back(tile);
    }
    return frozen;
}

TilePtr ChooseLock(const TileBoard& board, const GameplayTileData& key, Random& random) {
    if (key.SpecialTileType != SpecialTileType::Key || key.State != TileItemState::Exposed ||
        HasLockedEffect(key))
        return nullptr;
    std::vector<TilePtr> highest;
    for (const TilePtr& tile : board.Tiles()) {
        if (tile->SpecialTileType != SpecialTileType::Lock ||
            tile->SpecialTileVariation != key.SpecialTileVariation)
            continue;
        // Keeps only the locks of the highest layer seen so far. Layers 1, 3, 2, 3 leave the two
        // on layer 3, and chance picks between them.
        if (!highest.empty() && tile->EffectiveLayer() < highest[0]->EffectiveLayer()) continue;
        if (!highest.empty() && tile->EffectiveLayer() > highest[0]->EffectiveLayer()) highest.clear();
        highest.push_back(tile);
    }
    if (highest.empty()) return nullptr;
    const TilePtr lock = highest[static_cast<size_t>(random.Range(0, static_cast<int>(highest.size())))];
    // The lock gives up its colour, so that another key of that colour can't choose it while the
    // first is on its way.
    lock->SpecialTileVariation = ChosenLock;
    return lock;
}

bool CanTurnOver(const GameplayTileData& tile) {
    return tile.SpecialTileType == SpecialTileType::Flipped && tile.State == TileItemState::Exposed &&
           !HasLockedEffect(tile);
}

void TurnOver(GameplayTileData& tile) {
    tile.SpecialTileType = SpecialTileType::Undefined;
    // Without its special kind, only a chain or frost can still hold the tile.
    tile.IsFixed = HasLockedEffect(tile);
}

bool ShowsIcon(const GameplayTileData& curtain, TileType icon) {
    const std::vector<TileType>& icons = curtain.CurtainIconIndices;
    return curtain.SpecialTileType == SpecialTileType::Curtains &&
           std::find(icons.begin(), icons.end(), icon) != icons.end();
}

void RollUp(GameplayTileData& curtain, TileType matched) {
    // Past this check the icon is surely in the list, so the erase below gets a valid position.
    if (!ShowsIcon(curtain, matched)) return;
    std::vector<TileType>& icons = curtain.CurtainIconIndices;
    // Removes one entry only: an icon listed twice needs two matches.
    icons.erase(std::find(icons.begin(), icons.end(), matched));
    // The right-hand TileSize is the common size of a tile. A curtain three tiles high at 0
    // becomes two high at 1, so position plus height stays 3 and that edge keeps its place.
    curtain.TileSize.y -= TileSize.y;
    curtain.Position.y += TileSize.y;
}

}  // namespace vantrel
