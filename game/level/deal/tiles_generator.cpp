#include "game/level/deal/tiles_generator.h"

#include <algorithm>
#include <set>

#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "game/level/levels/reach.h"

namespace vantrel {

namespace {

bool HasIcon(const GameplayTileData& tile) { return KindOf(tile.SpecialTileType).HasIcon; }

/// The tiles, with what lies in bags and boxes in place of these.
std::vector<TilePtr> WithContents(const GameplayBoard& board) {
    std::vector<TilePtr> tiles;
    for (const TilePtr& tile : board.TilesList) {
        if (tile->GoodyBagTileDatas.empty()) tiles.push_back(tile);
        tiles.insert(tiles.end(), tile->GoodyBagTileDatas.begin(), tile->GoodyBagTileDatas.end());
    }
    return tiles;
}

size_t CountIconGroups(const GameplayBoard& board) {
    std::set<int> groups;
    for (const TilePtr& tile : board.TilesList) {
        if (tile->IconIndex != 0) groups.insert(tile->IconIndex);
    }
    return groups.size();
}

/// Each board gets an icon, whatever its designer wants: tiles without any never match.
size_t CountIcons(const GameplayBoard& board) {
    return std::max<size_t>(CountIconGroups(board) + static_cast<size_t>(std::max(board.UniqueTiles, 0)), 1);
}

bool IsSwitching(const TilePtr& tile) { return tile->SpecialTileType == SpecialTileType::Switching; }
bool IsCurtain(const TilePtr& tile) { return tile->SpecialTileType == SpecialTileType::Curtains; }

/// What the player can't get at as long as all curtains hang and all locks are closed.
std::set<TilePtr> FindHidden(const GameplayBoard& board) {
    std::set<TilePtr> hidden =
        FindOutOfReach(TileBoard(board), {SpecialTileType::Curtains, SpecialTileType::Lock});
    // An icon in front may wander there.
    if (std::ranges::any_of(hidden, IsSwitching))
        std::ranges::copy_if(board.TilesList, std::inserter(hidden, hidden.end()), IsSwitching);
    return hidden;
}

int CountWater(const std::vector<TilePtr>& tiles) {
    return static_cast<int>(std::ranges::count_if(
        tiles, [](const TilePtr& tile) { return tile->HasSpecialTileEffect(SpecialTileEffect::Water); }));
}

/// Icons that the designer has grouped are nobody else's: each group takes one away from `types`.
/// Groups for which there is none left share the `spare` one.
std::map<int, TileType> ProcessSpecificTiles(const GameplayBoard& board, std::vector<TileType>& types,
                                             TileType spare) {
    std::map<int, TileType> groups;
    for (const TilePtr& tile : board.TilesList) {
        if (!HasIcon(*tile) || tile->IconIndex == 0) continue;
        const auto [group, isNew] = groups.emplace(tile->IconIndex, 0);
        if (isNew) {
            group->second = types.empty() ? spare : types.front();
            if (!types.empty()) types.erase(types.begin());
        }
        tile->TileType = group->second;
    }
    return groups;
}

/// However a board was drawn, its icons come in threes: those that are left over join each other.
void EvenOut(const std::vector<TilePtr>& tiles) {
    std::map<TileType, std::vector<TilePtr>> byIcon;
    for (const TilePtr& tile : tiles) {
        if (HasIcon(*tile)) byIcon[tile->TileType].push_back(tile);
    }
    std::vector<TilePtr> leftOver = std::exchange(byIcon[0], {});
    for (auto& [icon, alike] : byIcon)
        leftOver.insert(leftOver.end(), alike.end() - static_cast<std::ptrdiff_t>(alike.size() % 3),
                        alike.end());
    for (size_t i = 0; i + 2 < leftOver.size(); i += 3) {
        const TileType icon = leftOver[i + 2]->TileType;
        if (icon != 0) leftOver[i]->TileType = leftOver[i + 1]->TileType = icon;
    }
}

/// Tiles that wander and look alike seem to stand still, so they get the board's icons one after the other.
/// `dealt` says what each tile shows; the first ones, which lie in front of curtains, only swap with each
/// other.
void LetSwitchingDiffer(const std::vector<TilePtr>& tiles, const std::vector<TileType>& types,
                        std::vector<TileType>& dealt, size_t inFront) {
    size_t next = 0;
    for (size_t i = 0; i < dealt.size(); ++i) {
        if (!IsSwitching(tiles[i])) continue;
        const size_t begin = i < inFront ? 0 : inFront, end = i < inFront ? inFront : dealt.size();
        const auto findOther = [&](TileType type) {
            size_t other = begin;
            while (other < end && (dealt[other] != type || (other < i && IsSwitching(tiles[other])))) ++other;
            return other;
        };
        for (size_t tries = 0; tries < types.size(); ++tries) {
            const size_t other = findOther(types[next++ % types.size()]);
            if (other == end) continue;
            std::swap(dealt[i], dealt[other]);
            break;
        }
    }
}

using IconSets = std::vector<std::pair<TileType, int>>;

/// Chooses what a curtain shows, one icon for each tile of its length. `groups` are the icons that the
/// designer has named, and `sets` how many threes of the others are dealt: each icon shown takes one.
std::vector<TileType> TryGenerateCurtainTiles(const GameplayTileData& curtain,
                                              std::map<int, TileType>& groups, const IconSets& sets) {
    std::vector<TileType> icons;
    const auto isNamed = [&](TileType type) {
        return std::ranges::any_of(groups, [type](const auto& group) { return group.second == type; });
    };
    const auto isUsedUp = [&](TileType type) {
        return std::ranges::any_of(sets, [&](const auto& set) {
            return set.first == type && std::ranges::count(icons, type) >= set.second;
        });
    };
    for (const int index : curtain.CurtainIconIndices) {
        const auto free = std::ranges::find_if(sets, [&](const auto& set) { return !isNamed(set.first); });
        if (!groups.contains(index) && free == sets.end()) continue;
        const TileType icon = groups.contains(index) ? groups[index] : groups[index] = free->first;
        if (!isUsedUp(icon)) icons.push_back(icon);
    }
    const size_t length = static_cast<size_t>(curtain.TileSize.y / TileSize.y);
    const size_t different = std::min(length, static_cast<size_t>(std::max(curtain.UniqueIcons, 1)));
    const auto showAnother = [&] {
        const auto other =
            std::ranges::find_if(sets, [&](const auto& set) { return !Contains(icons, set.first); });
        if (other != sets.end()) icons.push_back(other->first);
        return other != sets.end();
    };
    while (icons.size() < different && showAnother()) {
    }
    while (icons.size() < length) {
        const auto again = std::ranges::find_if(
            sets, [&](const auto& set) { return Contains(icons, set.first) && !isUsedUp(set.first); });
        if (again != sets.end()) {
            icons.push_back(again->first);
        } else if (!showAnother()) {
            break;
        }
    }
    return icons;
}

}  // namespace

/// Prefers a colour that is not there yet, so that icons are easy to tell apart.
void RandomTilesGenerator::AddElementsFromList(size_t count, std::vector<TileTypeImagePair>& source,
                                               std::vector<TileTypeImagePair>& chosen) {
    for (count = std::min(count, source.size()); count > 0; --count) {
        size_t pick = 0;
        for (int attempt = 0; attempt < 4; ++attempt) {
            pick = static_cast<size_t>(_random.Range(0, static_cast<int>(source.size())));
            const bool isColourTaken = std::ranges::any_of(chosen, [&](const TileTypeImagePair& pair) {
                return pair.TileColor == source[pick].TileColor;
            });
            if (!isColourTaken) break;
        }
        chosen.push_back(source[pick]);
        source.erase(source.begin() + static_cast<std::ptrdiff_t>(pick));
    }
}

std::vector<TileTypeImagePair> RandomTilesGenerator::ChooseIcons(size_t size, size_t fewestKinds,
                                                                 const Rules& rules) {
    std::vector<TileTypeImagePair> named, chosen;
    std::ranges::copy_if(_icons.tileIconScenePairs, std::back_inserter(named),
                         [&](const auto& pair) { return Contains(rules.Sprites, pair.Sprite); });
    if (size <= named.size()) {
        AddElementsFromList(size, named, chosen);
        return chosen;
    }
    std::vector<TileTypeImagePair> scene = _icons.GetTilesForScene(rules.SceneId);
    std::vector<TileTypeImagePair> older = _icons.GetTilesPoolForScene(rules.SceneId);
    size_t fewest = 2;
    if (rules.CollectorTile) {
        // It was chosen from an earlier garden if the player has moved on since.
        for (auto* pairs : {&scene, &older}) {
            std::erase_if(*pairs, [&](const TileTypeImagePair& pair) {
                return pair.Type == rules.CollectorTile->Type;
            });
        }
        if (rules.GameType == GameType::Default) chosen.push_back(*rules.CollectorTile);
        fewest = 1;
    }
    size_t left = size;
    for (const SpecialEventTilesConfig& event : _icons._specialEventTilesConfigs) {
        if (!event._enabled) continue;
        std::vector<TileTypeImagePair> pairs = event._tileTypeImagePairs;
        AddElementsFromList(std::min(static_cast<size_t>(event._tilesAmount), left), pairs, chosen);
        left -= std::min(left, chosen.size());
    }
    size_t ofScene = scene.size();
    if (const size_t most = std::min(ofScene, left); fewest < most) {
        ofScene = static_cast<size_t>(_random.Range(static_cast<int>(fewest), static_cast<int>(most)));
    }
    AddElementsFromList(ofScene, scene, chosen);
    if (left > chosen.size()) AddElementsFromList(left - chosen.size(), older, chosen);
    // A garden may be the first, or short of icons: then there are more of its own. Where an event's icons
    // have taken the place of others, there may be fewer, as long as they do for the designer's groups.
    const size_t wanted = std::max(left, fewestKinds);
    if (wanted > chosen.size()) AddElementsFromList(wanted - chosen.size(), scene, chosen);
    return chosen;
}

std::vector<TileType> RandomTilesGenerator::PrepareLevelTileTypesPool(size_t size, size_t fewestKinds,
                                                                      const Rules& rules) {
    std::vector<TileType> pool;
    for (const TileTypeImagePair& icon : ChooseIcons(size, fewestKinds, rules)) pool.push_back(icon.Type);
    return pool;
}

void RandomTilesGenerator::GenerateTilesForLevel(GameplayLevel& level, const Rules& rules) {
    size_t size = 0, fewestKinds = 0;
    for (const GameplayBoard& board : level.BoardsList) {
        const size_t icons = CountIcons(board);
        size = std::max(size, icons);
        fewestKinds = std::max(fewestKinds, std::min(icons, CountIconGroups(board) + 1));
    }
    const std::vector<TileType> pool = PrepareLevelTileTypesPool(size, fewestKinds, rules);
    for (GameplayBoard& board : level.BoardsList) GenerateTilesForBoard(board, pool, rules.IsWaterEnabled);
}

void RandomTilesGenerator::GenerateTilesForBoard(GameplayBoard& board, const std::vector<TileType>& pool,
                                                 bool isWaterEnabled) {
    const size_t typesCount = std::min(pool.size(), CountIcons(board));
    if (typesCount == 0) return;
    std::vector<TileType> types(pool.begin(), pool.begin() + static_cast<std::ptrdiff_t>(typesCount));
    _random.ChangePlaces(types);

    const std::vector<TilePtr> tiles = WithContents(board);
    const int waterCount = isWaterEnabled ? CountWater(tiles) + board.GoldenTilesCount : 0;
    if (!isWaterEnabled) {
        for (const TilePtr& tile : tiles) tile->RemoveSpecialTileEffect(SpecialTileEffect::Water);
    }
    LetSomeSwitch(board);
    std::map<int, TileType> groups = ProcessSpecificTiles(board, types, pool[0]);
    if (types.empty()) types.push_back(pool[0]);
    if (waterCount > 0) {
        const TileType water = types.back();
        if (types.size() > 1) types.pop_back();
        DealWater(tiles, board, water, waterCount);
    }
    DealTheRest(board, tiles, types, groups);
    EvenOut(tiles);

    for (const TilePtr& tile : board.TilesList) {
        if (tile->IsYinYangTile()) tile->TileType = _random.GetRandom(types);
    }
}

/// Free plain tiles become switching ones, as many as the board wants.
void RandomTilesGenerator::LetSomeSwitch(const GameplayBoard& board) {
    std::vector<TilePtr> shuffled = board.TilesList;
    _random.ChangePlaces(shuffled);
    int wanted = board.SwitchingTilesCount;
    for (const TilePtr& tile : shuffled) {
        if (wanted <= 0) break;
        if (!tile->IsPlain() || tile->HasSpecialTileEffect(SpecialTileEffect::Water) || tile->IconIndex != 0)
            continue;
        tile->SpecialTileType = SpecialTileType::Switching;
        --wanted;
    }
}

/// What neither a group nor the water has given an icon gets one of `types`, in threes.
void RandomTilesGenerator::DealTheRest(GameplayBoard& board, const std::vector<TilePtr>& tiles,
                                       const std::vector<TileType>& types, std::map<int, TileType>& groups) {
    std::vector<TilePtr> free;
    for (const TilePtr& tile : tiles) {
        if (HasIcon(*tile) && tile->IconIndex == 0 && tile->TileType == 0) free.push_back(tile);
    }
    std::vector<TileType> dealt;
    for (size_t set = 0; set < free.size() / 3; ++set)
        dealt.insert(dealt.end(), 3, types[set % types.size()]);
    _random.ChangePlaces(dealt);
    size_t inFront = dealt.size();
    if (std::ranges::any_of(board.TilesList, IsCurtain)) {
        _random.ChangePlaces(free);
        inFront = std::min(inFront, HangCurtains(board, groups, types, dealt, free));
    }
    LetSwitchingDiffer(free, types, dealt, inFront);
    for (size_t i = 0; i < dealt.size(); ++i) free[i]->TileType = dealt[i];
}

/// What a curtain wants matched must lie within reach: these icons come first, and go to tiles in front.
/// Gives the number of tiles there. Where they are too few, curtains are shorter.
size_t RandomTilesGenerator::HangCurtains(GameplayBoard& board, std::map<int, TileType>& groups,
                                          const std::vector<TileType>& types, std::vector<TileType>& dealt,
                                          std::vector<TilePtr>& free) {
    const std::set<TilePtr> hidden = FindHidden(board);
    const auto behind = std::stable_partition(free.begin(), free.end(),
                                              [&](const TilePtr& tile) { return !hidden.contains(tile); });
    const auto inFront = static_cast<size_t>(behind - free.begin());
    std::map<TileType, int> threes;
    for (size_t set = 0; set < inFront / 3; ++set) ++threes[types[set % types.size()]];
    IconSets sets(threes.begin(), threes.end());

    std::map<TileType, std::ptrdiff_t> wanted;  // two curtains that show the same roll up together
    for (const TilePtr& tile : board.TilesList) {
        if (!IsCurtain(tile)) continue;
        _random.ChangePlaces(sets);
        std::vector<TileType> icons = TryGenerateCurtainTiles(*tile, groups, sets);
        _random.ChangePlaces(icons);
        for (const TileType icon : icons)
            wanted[icon] = std::max(wanted[icon], 3 * std::ranges::count(icons, icon));
        const int rolledUp = std::max(tile->TileSize.y - TileSize.y * static_cast<int>(icons.size()), 0);
        tile->Position.y += rolledUp;
        tile->TileSize.y -= rolledUp;
        tile->CurtainIconIndices = icons;  // from now on it names the icons themselves
    }
    std::erase_if(board.TilesList,
                  [](const TilePtr& tile) { return IsCurtain(tile) && tile->CurtainIconIndices.empty(); });
    std::stable_partition(dealt.begin(), dealt.end(),
                          [&wanted](TileType type) { return wanted[type]-- > 0; });
    return inFront;
}

/// All water tiles share an icon. Only a few of them lie open at the start.
void RandomTilesGenerator::DealWater(const std::vector<TilePtr>& tiles, const GameplayBoard& board,
                                     TileType water, int count) {
    constexpr int mostExposed = 4;
    const TileBoard layout(board);
    int exposed = 0;
    for (const TilePtr& tile : tiles) {
        if (!tile->HasSpecialTileEffect(SpecialTileEffect::Water)) continue;
        tile->TileType = water;
        exposed += tile->State == TileItemState::Exposed ? 1 : 0;
        --count;
    }
    std::vector<TilePtr> shuffled = tiles;
    _random.ChangePlaces(shuffled);
    std::erase_if(shuffled, [](const TilePtr& tile) {
        return !tile->IsPlain() || tile->IconIndex != 0 || tile->TileType != 0;
    });
    const auto carry = [&](const TilePtr& tile) {
        tile->TileType = water;
        tile->SpecialEffects.push_back(SpecialTileEffect::Water);
        --count;
    };
    for (const TilePtr& tile : shuffled) {
        if (count <= 0) return;
        const bool isExposed = tile->State == TileItemState::Exposed;
        if (isExposed && exposed >= mostExposed) continue;
        exposed += isExposed ? 1 : 0;
        carry(tile);
    }
    // Better too many of them lie open than one has no partner.
    for (const TilePtr& tile : shuffled) {
        if (count > 0 && tile->TileType == 0) carry(tile);
    }
}

bool RandomTilesGenerator::TryGenerateYinYangTiles(GameplayLevel& level,
                                                   const std::vector<YinYangTilesAmount>& amounts) {
    return std::ranges::any_of(level.BoardsList,
                               [&](GameplayBoard& board) { return PrepareYinYang(board, amounts); });
}

bool RandomTilesGenerator::PrepareYinYang(GameplayBoard& board,
                                          const std::vector<YinYangTilesAmount>& amounts) {
    std::vector<TilePtr> candidates;
    int normal = 0;
    for (const TilePtr& tile : board.TilesList) {
        if (!tile->IsPlain() || tile->HasSpecialTileEffect(SpecialTileEffect::Water)) continue;
        ++normal;
        if (tile->IconIndex == 0) candidates.push_back(tile);
    }
    int amount = 0;
    for (const YinYangTilesAmount& entry : amounts) {
        if (entry._normalTiles <= normal - board.GoldenTilesCount) amount = 2 * entry._yinYangPairs;
    }
    // All others, plain or not, must still come in threes, or the board could never be cleared: then there
    // are a few pairs more.
    const std::vector<TilePtr> tiles = WithContents(board);
    const auto dealt = std::ranges::count_if(
        tiles, [](const TilePtr& tile) { return HasIcon(*tile) && tile->IconIndex == 0; });
    while (amount > 0 && (dealt - amount) % 3 != 0) amount += 2;
    if (amount <= 0 || amount >= static_cast<int>(candidates.size())) return false;
    _random.ChangePlaces(candidates);
    for (int i = 0; i < amount; ++i) {
        candidates[static_cast<size_t>(i)]->SpecialTileType =
            i % 2 == 0 ? SpecialTileType::Yin : SpecialTileType::Yang;
    }
    return true;
}

}  // namespace vantrel
