#include "game/level/special/special_rules.h"

#include <algorithm>
#include <functional>
#include <set>

#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "game/level/levels/reach.h"
#include "game/level/match/rack.h"

namespace vantrel {

namespace {

bool IsChained(const TilePtr& tile) { return tile->HasSpecialTileEffect(SpecialTileEffect::Chain); }

template <class Condition>
std::vector<TilePtr> FindTiles(const TileBoard& board, Condition condition) {
    std::vector<TilePtr> found;
    std::ranges::copy_if(board.Tiles(), std::back_inserter(found),
                         [&](const TilePtr& tile) { return condition(*tile); });
    return found;
}

void BlowUpBamboo(GameplayTileData& tile, int level) {
    tile.BambooLockLevel = level;
    if (level <= 0) RemoveLockedEffect(tile, SpecialTileEffect::Chain);
}

}  // namespace

bool CanBeTaken(const GameplayTileData& tile) { return tile.IsForRack() && tile.IsOpen(); }

bool LeadsOn(const GameplayTileData& tile) {
    return CanBeTaken(tile) || (tile.IsOpen() && KindOf(tile.SpecialTileType).Touch == TileTouch::Opens);
}

void RemoveLockedEffect(GameplayTileData& tile, SpecialTileEffect effect) {
    tile.RemoveSpecialTileEffect(effect);
    tile.IsFixed = IsUsuallyFixed(tile);
}

std::vector<TilePtr> ProcessChains(const TileBoard& board, const GameplayTileData& gone,
                                   const std::vector<TilePtr>& beside) {
    std::vector<TilePtr> changed;
    for (const TilePtr& tile : beside) {
        const bool isBuried =
            tile->State != TileItemState::Exposed && tile->EffectiveLayer() < gone.EffectiveLayer();
        if (!IsChained(tile) || isBuried) continue;
        BlowUpBamboo(*tile, tile->BambooLockLevel - 1);
        changed.push_back(tile);
    }
    if (!std::ranges::all_of(board.Tiles(), IsChained)) return changed;
    for (const TilePtr& tile : board.Tiles()) BlowUpBamboo(*tile, 0);
    return board.Tiles();
}

std::vector<TilePtr> BreakLastChains(const TileBoard& board) {
    // A frog that sleeps wakes when it is the last one.
    const bool isFrogOpen = std::ranges::any_of(board.Tiles(), [](const TilePtr& tile) {
        return tile->IsOpen() && tile->SpecialTileType == SpecialTileType::Jumping;
    });
    if (isFrogOpen || CanGoOn(board)) return {};
    std::vector<TilePtr> chained = board.Tiles();
    std::erase_if(chained, std::not_fn(IsChained));
    for (const TilePtr& tile : chained) BlowUpBamboo(*tile, 0);
    return chained;
}

std::vector<TilePtr> FindFrozen(const TileBoard& board) {
    return FindTiles(board, [](const GameplayTileData& tile) {
        return tile.HasSpecialTileEffect(SpecialTileEffect::Frozen);
    });
}

std::vector<TilePtr> FindFrozenInside(const TileBoard& board) {
    std::vector<TilePtr> frozen;
    for (const TilePtr& holder : board.Tiles()) {
        std::ranges::copy_if(holder->GoodyBagTileDatas, std::back_inserter(frozen), [](const TilePtr& tile) {
            return tile->HasSpecialTileEffect(SpecialTileEffect::Frozen);
        });
    }
    return frozen;
}

std::vector<TilePtr> FindBarriers(const TileBoard& board) {
    return FindTiles(
        board, [](const GameplayTileData& tile) { return tile.SpecialTileType == SpecialTileType::Barrier; });
}

int CountStones(const TileBoard& board) { return CountTiles(board.Tiles(), SpecialTileType::Hammer) / 3; }

TilePtr ChooseLock(const TileBoard& board, const GameplayTileData& key, Random& random) {
    if (key.SpecialTileType != SpecialTileType::Key || !key.IsOpen()) return nullptr;
    std::vector<TilePtr> highest;
    for (const TilePtr& tile : board.Tiles()) {
        if (tile->SpecialTileType != SpecialTileType::Lock ||
            tile->SpecialTileVariation != key.SpecialTileVariation)
            continue;
        if (!highest.empty() && tile->EffectiveLayer() < highest[0]->EffectiveLayer()) continue;
        if (!highest.empty() && tile->EffectiveLayer() > highest[0]->EffectiveLayer()) highest.clear();
        highest.push_back(tile);
    }
    if (highest.empty()) return nullptr;
    const TilePtr lock = random.GetRandom(highest);
    lock->SpecialTileVariation = ChosenLock;
    return lock;
}

bool CanTurnOver(const GameplayTileData& tile) {
    return tile.SpecialTileType == SpecialTileType::Flipped && tile.IsOpen();
}

bool IsStackedTile(const GameplayTileData& tile) {
    return tile.Stacked && tile.StackLayer > 0 && !tile.IsMember();
}

void TryUpdateStackTilePosition(const TileBoard& board, GameplayTileData& tile) {
    constexpr int lastColumn = 7;
    const bool hasRoom = tile.Position.x + 2 * TileSize.x <= lastColumn;
    tile.Position.x += hasRoom ? TileSize.x : -TileSize.x;
    const GameplayTileData* top = nullptr;
    for (const TilePtr& other : board.Tiles()) {
        const bool isOnPile =
            other.get() != &tile && other->Stacked && !other->IsMember() && other->Position == tile.Position;
        if (isOnPile && (!top || other->StackLayer > top->StackLayer)) top = other.get();
    }
    tile.StackLayer = top ? top->StackLayer + 1 : 0;
    tile.Layer = top ? top->Layer : board.GetTileLayer(tile);
}

bool ShowsIcon(const GameplayTileData& curtain, TileType icon) {
    const std::vector<TileType>& icons = curtain.CurtainIconIndices;
    return curtain.SpecialTileType == SpecialTileType::Curtains && Contains(icons, icon);
}

void DecreaseCurtain(GameplayTileData& curtain, TileType matched) {
    if (!ShowsIcon(curtain, matched)) return;
    std::vector<TileType>& icons = curtain.CurtainIconIndices;
    icons.erase(std::ranges::find(icons, matched));
    curtain.TileSize.y -= TileSize.y;
    curtain.Position.y += TileSize.y;
}

bool IsAllConnectedExposed(const TileBoard& board, const TilePtr& tile) {
    return std::ranges::all_of(board.FindTied(*tile), [](const GameplayTileData* other) {
        return other->State == TileItemState::Exposed;
    });
}

bool IsTiedBack(const TileBoard& board, const TilePtr& tile) {
    return board.HoldsBackTied && !tile->Connections.empty() && !IsAllConnectedExposed(board, tile);
}

bool CanBePulled(const GameplayTileData& tile) {
    const TileKind& kind = KindOf(tile.SpecialTileType);
    return !tile.HasLockedEffect() &&
           (kind.HasIcon || kind.Touch == TileTouch::Takes || kind.Type == SpecialTileType::GoodyBag);
}

TilePtr GetNextTileToPull(std::vector<TilePtr>& waiting, const std::vector<TilePtr>& rack) {
    if (waiting.empty()) return nullptr;
    const auto getMatchesCount = [&](const TilePtr& tile) {
        return std::ranges::count_if(rack, [&](const TilePtr& other) {
            const bool isHere =
                other->State == TileItemState::MovingMatching || other->State == TileItemState::Matching;
            return isHere &&
                   (other->SpecialTileType == SpecialTileType::Joker || Rack::TryMatchTiles(*other, *tile));
        });
    };
    const auto next = std::ranges::max_element(
        waiting, [&](const auto& a, const auto& b) { return getMatchesCount(a) < getMatchesCount(b); });
    const TilePtr tile = *next;
    waiting.erase(next);
    return tile;
}

bool CanGoOn(const TileBoard& board) {
    return std::ranges::any_of(board.Tiles(), [&](const TilePtr& tile) { return CanGoOnWith(board, tile); });
}

bool CanGoOnWith(const TileBoard& board, const TilePtr& tile) {
    return LeadsOn(*tile) && !IsTiedBack(board, tile);
}

Obstacles FindObstacles(const TileBoard& board) {
    Obstacles found;
    const auto isOpen = [](const GameplayTileData& tile) { return tile.State == TileItemState::Exposed; };
    found.held = FindTiles(board, [&](const GameplayTileData& tile) {
        const bool sleeps = tile.SpecialTileType == SpecialTileType::Jumping && !tile.Revealed;
        return tile.HasLockedEffect() || (isOpen(tile) && (sleeps || !tile.Connections.empty()));
    });
    if (!found.held.empty()) return found;
    for (const bool canLeadOn : {false, true}) {
        found.inTheWay = FindTiles(board, [&](const GameplayTileData& tile) {
            return isOpen(tile) && tile.GoodyBagTileDatas.empty() && tile.CarriedTiles.empty() &&
                   LeadsOn(tile) == canLeadOn;
        });
        if (!found.inTheWay.empty()) return found;
    }
    found.held = FindTiles(board, isOpen);
    return found;
}

void SetFree(TileBoard& board, GameplayTileData& tile) {
    RemoveLockedEffect(tile, SpecialTileEffect::Chain);
    RemoveLockedEffect(tile, SpecialTileEffect::Frozen);
    board.Untie(tile);
    if (tile.SpecialTileType == SpecialTileType::Jumping) tile.MakeDefault();
    if (tile.SpecialTileType == SpecialTileType::MagicBox) tile.SpecialTileType = SpecialTileType::GoodyBag;
}

bool HasDifferentKeys(const TileBoard& board) {
    std::set<int> colours;
    for (const TilePtr& tile : board.Tiles()) {
        if (tile->SpecialTileType == SpecialTileType::Key) colours.insert(tile->SpecialTileVariation);
    }
    return colours.size() > 1;
}

}  // namespace vantrel
