/*
 * Looks for an order that clears a board, and picks single tiles for a player. SolveBoard sees all
 * tiles and takes one per round, carrying on only the most promising ways. It knows just stacking,
 * triples and symbol pairs, so CanSolve tells whether a board has nothing beyond that. ChooseTile
 * works apart from both: it scores the exposed tiles against the rack and plans no further than
 * the move at hand.
 */
#include "tools/player/board_solver.h"

#include <algorithm>
#include <bitset>
#include <map>
#include <unordered_set>

#include "game/level/levels/tile_board.h"

namespace vantrel {

namespace {

// One bit for each tile; SolveBoard gives nothing for a larger board.
constexpr size_t MostTiles = 256;
using Tiles = std::bitset<MostTiles>;

// A state of the search: the tiles still on the board and what the rack then holds. The load is
// the sum of the rack's counts, kept so that it need not be added up each time.
struct Way {
    Tiles left;
    std::vector<uint8_t> rack;  ///< how many there are of each icon
    int load = 0;
    int score = 0;
    int from = -1;  ///< in the list of steps
};

// Each step points to the one before it, so ways with a common start share it, and no way has to
// carry its whole list.
struct Step {
    int before;
    size_t tile;
};

bool IsHalf(const GameplayTileData& tile) {
    return tile.SpecialTileType == SpecialTileType::Yin || tile.SpecialTileType == SpecialTileType::Yang;
}
bool LeavesByItself(const TilePtr& tile) {
    return tile->SpecialTileType == SpecialTileType::Gift || tile->SpecialTileType == SpecialTileType::Puzzle;
}

}  // namespace

std::optional<std::vector<TilePtr>> SolveBoard(std::vector<TilePtr> board, const std::vector<TilePtr>& rack,
                                               int slots, size_t width) {
    // These take no slot and are not part of the order that is returned.
    std::erase_if(board, LeavesByItself);
    const size_t count = board.size();
    if (count > MostTiles) return std::nullopt;
    // The halves of symbols are icons of their own.
    std::map<std::pair<SpecialTileType, TileType>, size_t> icons;
    // Numbers icons as they first appear; one that is already known keeps its number.
    const auto iconOf = [&](const TilePtr& tile) {
        return icons.emplace(std::pair(tile->SpecialTileType, tile->TileType), icons.size()).first->second;
    };
    const size_t yin = icons.emplace(std::pair(SpecialTileType::Yin, 0), 0).first->second,
                 yang = icons.emplace(std::pair(SpecialTileType::Yang, 0), 1).first->second;
    std::vector<size_t> icon;
    // For each tile, those that lie higher and overlap it. It can be taken as soon as none of them
    // is left.
    std::vector<Tiles> above(count);
    for (size_t i = 0; i < count; ++i) {
        icon.push_back(iconOf(board[i]));
        for (size_t j = 0; j < count; ++j) {
            if (i != j && board[j]->EffectiveLayer() > board[i]->EffectiveLayer() &&
                TileBoard::TileOverlaps(*board[i], *board[j]))
                above[i].set(j);
        }
    }
    Way start;
    for (size_t i = 0; i < count; ++i) start.left.set(i);
    // The rack may hold icons that the board no longer has. They need their numbers before the
    // counts are sized, hence two passes.
    for (const TilePtr& tile : rack) iconOf(tile);
    start.rack.resize(icons.size());
    for (const TilePtr& tile : rack) ++start.rack[iconOf(tile)];
    start.load = static_cast<int>(rack.size());

    std::vector<Step> steps;
    std::vector<Way> ways{start};
    for (size_t depth = 0; depth < count; ++depth) {
        std::vector<Way> next;
        std::unordered_set<Tiles> seen;
        for (const Way& way : ways) {
            for (size_t i = 0; i < count; ++i) {
                if (!way.left[i] || (above[i] & way.left).any()) continue;
                Way after = way;
                after.left.reset(i);
                uint8_t& alike = after.rack[icon[i]];
                if (IsHalf(*board[i])) {
                    uint8_t& others = after.rack[icon[i] == yin ? yang : yin];
                    // A half that meets its counterpart takes it along, so a load of 4 becomes 3;
                    // otherwise it waits and the load is 5.
                    after.load = others > 0 ? way.load - 1 : way.load + 1;
                    others > 0 ? --others : ++alike;
                } else {
                    // The third of a kind clears the two that were held: the count goes from 2 to
                    // 0 and a load of 4 to 2.
                    alike = static_cast<uint8_t>((alike + 1) % 3);
                    after.load = alike == 0 ? way.load - 2 : way.load + 1;
                }
                // The rack must not be full after a move. The same tiles left mean the same rack
                // in whatever order the others went, so the first way to get there is enough.
                if (after.load >= slots || !seen.insert(after.left).second) continue;
                after.from = static_cast<int>(steps.size());
                steps.push_back({way.from, i});
                // A light rack, pairs rather than single tiles, and much that lies open.
                int singles = 0, open = 0;
                for (const uint8_t kind : after.rack) singles += kind == 1 ? 1 : 0;
                for (size_t j = 0; j < count; ++j)
                    open += after.left[j] && (above[j] & after.left).none() ? 1 : 0;
                // Lower is better: a load of 4 with one single and 6 open tiles gives 12 + 1 - 6 =
                // 7.
                after.score = 3 * after.load + singles - open;
                next.push_back(std::move(after));
            }
        }
        // No way goes on. Since earlier rounds may have dropped some, this does not prove that the
        // board cannot be cleared.
        if (next.empty()) return std::nullopt;
        if (next.size() > width) {
            // Only the best ones matter and not their order, so a full sort is not needed.
            std::nth_element(next.begin(), next.begin() + static_cast<std::ptrdiff_t>(width), next.end(),
                             [](const Way& a, const Way& b) { return a.score < b.score; });
            next.resize(width);
        }
        ways = std::move(next);
    }
    std::vector<TilePtr> order;
    // All tiles are gone now, so any way will do. Its steps are followed back to the start at -1
    // and then turned round.
    for (int at = ways[0].from; at >= 0; at = steps[static_cast<size_t>(at)].before)
        order.push_back(board[steps[static_cast<size_t>(at)].tile]);
    std::ranges::reverse(order);
    return order;
}

bool CanSolve(const std::vector<TilePtr>& board) {
    return std::ranges::all_of(board, [](const TilePtr& tile) {
        const auto& effects = tile->SpecialEffects;
        const bool isFree = std::ranges::all_of(effects, [](SpecialTileEffect effect) {
            return effect == SpecialTileEffect::Water;  // it only dries
        });
        return LeavesByItself(tile) ||
               ((tile->IsPlain() || IsHalf(*tile)) && isFree && tile->Connections.empty());
    });
}

// Gives the open tile with the highest score, and null when none is open.
TilePtr ChooseTile(const std::vector<TilePtr>& exposed, const std::vector<TilePtr>& rack, int slots) {
    constexpr int urgent = 3;  // moves until a bomb goes off
    // A tile that is itself in the list is not left out of the count, so a pair in the rack shows
    // as 2 below.
    const auto countAlike = [](const std::vector<TilePtr>& tiles, const TilePtr& tile) {
        return std::ranges::count_if(tiles, [&](const TilePtr& other) {
            return Rack::TryMatchTiles(*other, *tile) || Rack::AreTilesMatch(*other, *tile);
        });
    };
    int64_t highest = INT64_MIN;
    for (const TilePtr& tile : exposed) highest = std::max(highest, tile->EffectiveLayer());
    const bool hasPair =
        std::ranges::any_of(rack, [&](const TilePtr& tile) { return countAlike(rack, tile) == 2; });
    TilePtr best;
    std::ptrdiff_t bestScore = 0;
    for (const TilePtr& tile : exposed) {
        const auto held = countAlike(rack, tile), open = countAlike(exposed, tile);
        // With 7 slots and 4 tiles held, room is 3. A tile with two alike in the rack and one open
        // scores 1200, one with a single match held and one open only 110.
        const auto room = slots - static_cast<std::ptrdiff_t>(rack.size());
        // Three that can be had now are best, the fewer are missing the better; else a second one, else
        // whatever lies highest.
        std::ptrdiff_t score =
            held + open >= 3 && 3 - held <= room ? 1000 + 100 * held : 100 * held + 10 * open;
        const auto completes = [&](const TilePtr& other) { return Rack::MakeSymbol(*tile, *other); };
        if (std::ranges::any_of(rack, completes))
            score = 2000;
        else if (room > 1 && std::ranges::any_of(exposed, completes))
            score = 1500;
        // A joker saves a pair when there is little room, and does no good before.
        if (tile->SpecialTileType == SpecialTileType::Joker) score = hasPair && room < 4 ? 1400 : -1000;
        // Smaller than the 10 for one more open tile, so height only decides between tiles that
        // are otherwise equal.
        score += tile->EffectiveLayer() == highest ? 5 : 0;
        // Outweighs all else: a bomb with 1 move left adds 9000, one with 3 adds 7000.
        if (tile->HasSpecialTileEffect(SpecialTileEffect::TickingBomb) && tile->TickingBombTaps <= urgent)
            score += 10000 - 1000 * tile->TickingBombTaps;
        // What hangs on it comes along and takes room.
        if (!tile->Connections.empty() && room < 4) score -= 500;
        // The first tile is taken whatever its score, so even a joker at -1000 is chosen when
        // nothing else is open. Among equals the earlier one stays.
        if (!best || score > bestScore) best = tile, bestScore = score;
    }
    return best;
}

}  // namespace vantrel
