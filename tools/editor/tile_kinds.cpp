#include "tools/editor/tile_kinds.h"

#include <algorithm>

#include "game/level/levels/gameplay_level.h"

namespace vantrel {

const std::vector<TileKind>& GetTileKinds() {
    using enum SpecialTileType;
    static const std::vector<TileKind> kinds{{Undefined, "Plain", ""},
                                             {Big, "Big", ""},
                                             {Flipped, "Face down", ""},
                                             {Joker, "Joker", "icon_joker"},
                                             {Frozen, "Ice", ""},
                                             {Fire, "Fire", "icon_fire"},
                                             {Chain, "Bamboo", ""},
                                             {Curtains, "Curtain", ""},
                                             {Lock, "Lock", "icon_lock"},
                                             {Key, "Key", "icon_key"},
                                             {MultipleKeys, "Key ring", "icon_key"},
                                             {Water, "Water", "pond_lotus"},
                                             {Switching, "Switching", "icon_shuffle"},
                                             {Jumping, "Jumping", "pond_frog"},
                                             {Barrier, "Gong", "festival_drum"},
                                             {Bomb, "Mallet", "icon_bolt"},
                                             {Stone, "Stone", "icon_gem"},
                                             {Hammer, "Hammer", "icon_magnet"},
                                             {Glass, "Glass", "icon_search"},
                                             {Connected, "Tied", "festival_ribbon"},
                                             {TickingBomb, "Bomb", "icon_bomb"},
                                             {Time, "Time", "icon_clock"},
                                             {TickerBlock, "Counted", "icon_hourglass"},
                                             {TickerBlockClock, "Counter", "icon_bell"},
                                             {GoodyBag, "Bag", "icon_ticket"},
                                             {MagicBox, "Magic box", "icon_chest"},
                                             {Conveyor, "Belt", "icon_back"},
                                             {Escalator, "Escalator", "icon_three_out"},
                                             {Gift, "Gift", "icon_gift"},
                                             {Reward, "Reward", "icon_coin"},
                                             {Puzzle, "Jigsaw", "icon_puzzle"},
                                             {PiaP, "Pair", "icon_party"},
                                             {Vortex, "Vortex", "icon_globe"},
                                             {Yin, "Yin", "icon_dragon"},
                                             {Yang, "Yang", "icon_cat"}};
    return kinds;
}

const TileKind& GetTileKind(SpecialTileType type) {
    const auto& kinds = GetTileKinds();
    const auto found =
        std::find_if(kinds.begin(), kinds.end(), [type](const TileKind& kind) { return kind.Type == type; });
    // Files may hold numbers that no kind has.
    return found == kinds.end() ? kinds.front() : *found;
}

std::string DescribeTile(const TileData& tile) {
    std::string text = GetTileKind(tile.SpecialTileType).Name;
    for (const SpecialTileEffect effect : tile.SpecialEffects)
        text += std::string(", ") + GetTileKind(ToSpecialTileType(effect)).Name;
    return text;
}

TileData WithEffects(const TileData& tile) { return GameplayTileData(tile.Id, tile, 0); }

bool IsFixedTile(const TileData& tile) {
    const SpecialTileType kind = tile.SpecialTileType;
    return tile.TileSize != TileSize || tile.HasEffect(SpecialTileEffect::Chain) ||
           tile.HasEffect(SpecialTileEffect::Frozen) ||
           (kind != SpecialTileType::Undefined && kind != SpecialTileType::Joker &&
            kind != SpecialTileType::Water && kind != SpecialTileType::Switching &&
            kind != SpecialTileType::TickingBomb);
}

TileData MakeTile(SpecialTileType kind) {
    TileData tile;
    tile.SpecialTileType = kind;
    tile.TileSize = TileSize;
    switch (kind) {
        case SpecialTileType::Big:
            tile.SpecialTileType = SpecialTileType::Undefined;
            tile.TileSize = BigTileSize;
            break;
        case SpecialTileType::Curtains:
            tile.TileSize = {2, 4};
            tile.UniqueIcons = 2;
            break;
        case SpecialTileType::Reward:
            tile.IconIndex = static_cast<int>(RewardTileType::Coin);
            break;
        case SpecialTileType::Conveyor:
            tile.TileSize = {6, 2};
            tile.GoodyBagTiles = {{SpecialTileType::Undefined, 3, 0}};
            break;
        case SpecialTileType::GoodyBag:
        case SpecialTileType::MagicBox:
            tile.GoodyBagTiles = {{SpecialTileType::Undefined, 3, 0}};
            break;
        case SpecialTileType::Escalator:
            tile.GoodyBagTiles = {{SpecialTileType::Undefined, 4, 0}};
            break;
        case SpecialTileType::TickingBomb:
        case SpecialTileType::Gift:
            tile.SpecialTileVariation = 10;
            break;
        case SpecialTileType::TickerBlockClock:
            tile.SpecialTileVariation = 5;
            break;
        default:
            break;
    }
    tile = WithEffects(tile);
    tile.IsFixed = IsFixedTile(tile);
    return tile;
}

bool CanBeStacked(SpecialTileType kind) {
    return kind == SpecialTileType::Undefined || kind == SpecialTileType::PiaP ||
           kind == SpecialTileType::Switching || kind == SpecialTileType::Flipped ||
           kind == SpecialTileType::Jumping;
}

std::vector<SpecialTileEffect> GetAllowedEffects(SpecialTileType kind) {
    using enum SpecialTileEffect;
    if (CanBeStacked(kind)) return {Water, Chain, TickingBomb, Frozen};
    switch (kind) {
        case SpecialTileType::Joker:
        case SpecialTileType::Key:
        case SpecialTileType::Time:
        case SpecialTileType::Reward:
        case SpecialTileType::Hammer:
            return {Chain, Frozen};
        default:
            return {};
    }
}

}  // namespace vantrel
