/*
 * Plays whole boards through the game's rule functions, without views or touches. PlayerByEye owns
 * a board and a rack, and its loop has two halves: LetThemAct settles whatever moves by itself,
 * then a chosen tile and those tied to it go through Take, until only jokers are left or the game
 * is lost. PlayByEye plays one such game on the board it is given and lets ChooseTile decide.
 * FindWay plays many on copies and keeps the choices that win again most reliably. DealLevel gives
 * the tiles their icons beforehand.
 */
#include "tools/player/board_player.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "game/level/levels/reach.h"
#include "game/level/match/joker_rules.h"
#include "game/level/special/container_rules.h"
#include "game/level/special/move_rules.h"
#include "game/level/special/special_rules.h"
#include "tools/player/board_solver.h"

namespace vantrel {

namespace {

// An empty magic box goes even while it is covered; the other kinds have to be open.
bool LeavesOnceOpen(const GameplayTileData& tile) {
    const SpecialTileType kind = tile.SpecialTileType;
    const bool isEmptyBox = kind == SpecialTileType::MagicBox && tile.GoodyBagTileDatas.empty();
    return isEmptyBox ||
           (tile.IsOpen() && (kind == SpecialTileType::Gift || kind == SpecialTileType::Puzzle ||
                              kind == SpecialTileType::Glass));
}

/// What special tiles do without a touch, or without harm: they turn over, keys open locks, and bags and
/// boxes give away what they hold.
void LetThemAct(TileBoard& board, Random& random) {
    // One tile that goes can free others, so the rounds are repeated until one changes nothing.
    for (bool isBusy = true; isBusy;) {
        isBusy = false;
        // Goes through a copy of the list, because the board's own changes while tiles are removed
        // or unpacked.
        for (const TilePtr& tile : std::vector<TilePtr>(board.Tiles())) {
            if (CanTurnOver(*tile)) tile->MakeDefault();
            const TilePtr lock = ChooseLock(board, *tile, random);
            if (LeavesOnceOpen(*tile)) {
                board.Remove(*tile);
            } else if (lock) {
                board.Remove(*tile);
                board.Remove(*lock);
            } else if (CanOpenBag(*tile)) {
                UnpackGoodyBag(board, tile, random);
            } else if (!ReleaseTile(board, *tile, random)) {
                continue;
            }
            // Done after each change, so that the next tile in this same round is judged by the
            // board as it now is.
            board.RecalculateExposed();
            isBusy = true;
        }
        // Last chains and last jumping tiles have their turn only when nothing else moved, the
        // latter only if no chain broke. Either one starts another round.
        if (!isBusy) isBusy = !BreakLastChains(board).empty() || !WakeLastJumpingTiles(board).empty();
    }
}

std::vector<TilePtr> Takeable(const TileBoard& board) {
    std::vector<TilePtr> open = board.GetExposedOnly();
    std::erase_if(open, [](const TilePtr& tile) { return !CanBeTaken(*tile); });
    return open;
}

// Copying the data alone would copy just the pointers to the tiles inside, and a trial game would
// then change the tiles of the real one.
TilePtr CopyOf(const TilePtr& tile) {
    const auto copy = std::make_shared<GameplayTileData>(*tile);
    for (TilePtr& held : copy->GoodyBagTileDatas) held = CopyOf(held);
    return copy;
}

class PlayerByEye {
public:
    PlayerByEye(const GameplayBoard& board, const std::vector<TilePtr>& rack, int slots, Random& random)
        : _tiles(board), _random(random) {
        _rack.Prepare(slots);
        for (const TilePtr& tile : rack) {
            _rack.Add(tile);
            tile->State = TileItemState::Matching;
        }
        WakeLastJumpingTiles(_tiles);
    }

    /// True for a win.
    bool Play() {
        return PlayOn([this] { return ChooseTile(Takeable(_tiles), _rack.Tiles(), _rack.SlotsCount()); });
    }
    const std::vector<TilePtr>& Left() const { return _tiles.Tiles(); }
    /// Takes the tiles with these numbers as long as they lie open, and then tries this and that. Gives the
    /// numbers of all that it has taken, or nothing for a loss.
    std::vector<int> Try(const std::vector<int>& way) {
        std::vector<int> taken;
        const bool isWon = PlayOn([&] {
            const std::vector<TilePtr> open = Takeable(_tiles);
            std::vector<TilePtr> some = open;
            // The count of tiles taken is also the place in the way. If the tile due there is not
            // open, another is chosen in its stead and the way goes on with the number after it.
            // Past its end, random tiles are left out, so that tries differ from each other.
            const bool knowsWay = taken.size() < way.size();
            std::erase_if(some, [&](const TilePtr& tile) {
                return knowsWay ? tile->Id != way[taken.size()] : _random.Range(0, 3) == 0;
            });
            const TilePtr tile = ChooseTile(some.empty() ? open : some, _rack.Tiles(), _rack.SlotsCount());
            // Only chosen tiles are noted; those tied to them follow by themselves when the way is
            // played again.
            if (tile) taken.push_back(tile->Id);
            return tile;
        });
        return isWon ? taken : std::vector<int>();
    }

private:
    // One pass is one turn. The choice is made on a settled board, and having nothing to choose is
    // a loss. Tiles that hang on a taken one join the same turn, and each of them needs a free
    // slot.
    template <class Choose>
    bool PlayOn(Choose choose) {
        while (true) {
            LetThemAct(_tiles, _random);
            if (_tiles.OnlyJokersLeft() && _rack.OnlyJokersLeft()) return true;
            std::vector<TilePtr> waiting{choose()};
            if (!waiting[0]) return false;
            while (const TilePtr tile = GetNextTileToPull(waiting, _rack.Tiles())) {
                // What is tied, beside and open has to be gathered while the tile still lies
                // there, since Take removes it first of all.
                const Move move = _tiles.MoveWith(*tile);
                if (!_rack.HasAvailableSlots() || !Take(tile, move)) return false;
                for (const TilePtr& tied : move.tied) {
                    const bool follows =
                        CanBePulled(*tied) && tied->SpecialTileType != SpecialTileType::GoodyBag;
                    if (follows && !Contains(waiting, tied)) waiting.push_back(tied);
                }
            }
        }
    }

    /// False when that has lost the game.
    bool Take(const TilePtr& tile, const Move& move) {
        _tiles.Remove(*tile);
        _tiles.RecalculateExposed();
        ProcessChains(_tiles, *tile, move.beside);
        ProcessJumpingTiles(_tiles, move.open);
        for (const TilePtr& ticking : ProcessTickingTiles(move.open)) {
            if (ticking->TickingBombTaps == 0) return false;
        }
        // Each tile taken lowers the count on the first tile of a chain, and the whole chain goes
        // at 0: with a count of 2 it stays after one tile and leaves after the second.
        for (const auto& night : BuildLockChains(_tiles)) {
            if (--night[0]->SpecialTileVariation > 0) continue;
            for (const TilePtr& gone : night) _tiles.Remove(*gone);
            _tiles.RecalculateExposed();
        }
        ProcessEscalators(_tiles, {tile->Position});
        ProcessSwitching(_tiles);
        _rack.Add(tile);
        tile->State = TileItemState::Matching;
        // Jokers come before the triples, so that one that has just turned can still be part of a
        // triple. The loss is checked last, when matched tiles have made room.
        RevealJokers();
        for (const auto& triple : _rack.TakeTriples()) Match(triple);
        for (const auto& pair : _rack.TakeYinYangPairs())
            pair[0]->State = pair[1]->State = TileItemState::Destroying;
        _rack.RemoveMatchedTiles();
        return !_rack.IsLost();
    }

    // A joker turns once it has an icon and is not alone in the rack. If a tile with that icon is
    // found on the board, the tiles around it react as they do when one is taken.
    void RevealJokers() {
        for (const TilePtr& joker : _rack.Tiles()) {
            if (joker->IsPlain() || joker->SpecialTileType != SpecialTileType::Joker) continue;
            if (joker->TileType == 0 || _rack.Tiles().size() < 2) continue;
            joker->MakeDefault();
            if (const TilePtr gone = GetRandomTileOfType(_tiles, joker->TileType, _random)) {
                _tiles.RecalculateExposed();
                ProcessChains(_tiles, *gone, _tiles.FindBeside(*gone));
            }
        }
    }

    // Clears a triple and lets it act on the board: plain ones draw back curtains that show their
    // icon, fire thaws tiles on the board and inside others, bombs clear barriers, and hammers
    // give back a slot.
    void Match(const std::array<TilePtr, 3>& triple) {
        for (const TilePtr& matched : triple) matched->State = TileItemState::Destroying;
        const SpecialTileType kind = triple[0]->SpecialTileType;
        for (const TilePtr& curtain : std::vector<TilePtr>(_tiles.Tiles())) {
            if (!triple[0]->IsPlain() || !ShowsIcon(*curtain, triple[0]->TileType)) continue;
            DecreaseCurtain(*curtain, triple[0]->TileType);
            if (curtain->CurtainIconIndices.empty()) _tiles.Remove(*curtain);
        }
        if (kind == SpecialTileType::Fire) {
            for (const auto& all : {FindFrozen(_tiles), FindFrozenInside(_tiles)}) {
                for (const TilePtr& frozen : all) RemoveLockedEffect(*frozen, SpecialTileEffect::Frozen);
            }
        }
        if (kind == SpecialTileType::Bomb) {
            for (const TilePtr& barrier : FindBarriers(_tiles)) _tiles.Remove(*barrier);
        }
        if (kind == SpecialTileType::Hammer) _rack.UnlockSlot();
        _tiles.RecalculateExposed();
    }

    TileBoard _tiles;
    Rack _rack;
    Random& _random;
};

}  // namespace

void DealLevel(GameplayLevel& level, int number, uint64_t deal, const GameplayTileIconsConfig& icons,
               Random& random) {
    RandomTilesGenerator generator(icons, random);
    // Four deals in a row try all mixes: the first has water only, the second asks for symbols
    // only, the third has neither and the fourth both.
    if (deal % 2 == 0) generator.TryGenerateYinYangTiles(level, {{18, 3}, {72, 6}});
    generator.GenerateTilesForLevel(level, {.SceneId = number > 20 ? 2 : 1, .IsWaterEnabled = deal % 4 < 2});
    for (const GameplayBoard& board : level.BoardsList) {
        for (const TilePtr& tile : board.TilesList) {
            const bool isHalf = tile->SpecialTileType == SpecialTileType::Yin ||
                                tile->SpecialTileType == SpecialTileType::Yang;
            // With 0 as their icon, all halves of one sort also share a single entry in
            // SolveBoard.
            if (isHalf) tile->TileType = 0;  // its icon has gone by the time that it can be taken
        }
    }
}

bool PlayByEye(const GameplayBoard& board, Random& random, std::vector<TilePtr>* left) {
    // Three hammers make one triple, and each such triple unlocks a slot in Match: with 6 hammers
    // the game starts two slots short.
    const int stones = board.GetSpecialTilesCount(SpecialTileType::Hammer) / 3;
    PlayerByEye player(board, {}, Rack::MaxMatchingSlots - stones, random);
    const bool isWon = player.Play();
    if (left) *left = player.Left();
    return isWon;
}

std::vector<int> FindWay(const TileBoard& board, const std::vector<TilePtr>& rack, int slots, Random& random,
                         const std::vector<int>& known) {
    const auto tryOut = [&](const std::vector<int>& way) {
        // Each trial gets its own copies of board and rack, so the real ones stay as they are
        // however often it is played.
        GameplayBoard inMind({}, random);
        std::vector<TilePtr> held;
        std::ranges::transform(board.Tiles(), std::back_inserter(inMind.TilesList), CopyOf);
        std::ranges::transform(rack, std::back_inserter(held), CopyOf);
        return PlayerByEye(inMind, held, slots, random).Try(way);
    };
    // Keys choose their locks by chance, and bags throw tiles anywhere: the best way wins all the same.
    constexpr int mostTries = 2000, enough = 150, chances = 8;
    std::vector<int> best;
    int most = 0;
    // Up to 2000 tries go into finding a first way. Once there is one, the limit falls to 150 in
    // all, so a way first found at try 300 ends the search at once. A way that wins all 8 replays
    // ends it too.
    for (int tries = 0; tries < (best.empty() ? mostTries : enough) && most < chances; ++tries) {
        const std::vector<int> way = tryOut(tries == 0 ? known : std::vector<int>());
        // Counts replays won in a row up to the first loss. A replay that strays from the way and
        // still wins counts as well.
        int wins = 0;
        while (!way.empty() && wins < chances && !tryOut(way).empty()) ++wins;
        // With "or equal", a first way is kept even if no replay of it wins.
        if (!way.empty() && wins >= most) best = way, most = wins;
    }
    return best;
}

}  // namespace vantrel
