#pragma once

#include <string>
#include <vector>

#include "game/level/levels/level_data.h"

namespace vantrel {

/// One level in the table that designers open in a spreadsheet: how many tiles it has of each kind, empty
/// where there are none.
struct LevelDesignData {
    std::string Level, UniqueTiles, TotalTiles, WaterTiles, FlowerTiles, ConnectedTiles, LockAndKey,
        JokerTiles, HasGong, SwitchingTiles, HammerAndStoneTiles, HiddenTiles, HiddenStack, BigTiles,
        CurtainTiles, BambooTiles, JumpingTiles, GoodyBagTiles, GiftTiles, ConveyorTiles, TickingBomb,
        Escalator, FireAndIce, TickerBlock, MagicBox, Hard, CoinRush, Empty7;
};
BOOST_DESCRIBE_STRUCT(LevelDesignData, (),
                      (Level, UniqueTiles, TotalTiles, WaterTiles, FlowerTiles, ConnectedTiles, LockAndKey,
                       JokerTiles, HasGong, SwitchingTiles, HammerAndStoneTiles, HiddenTiles, HiddenStack,
                       BigTiles, CurtainTiles, BambooTiles, JumpingTiles, GoodyBagTiles, GiftTiles,
                       ConveyorTiles, TickingBomb, Escalator, FireAndIce, TickerBlock, MagicBox, Hard,
                       CoinRush, Empty7))

LevelDesignData Summarize(const std::string& name, const LevelData& level);

namespace CsvSerializer {

/// Writes the rows: a line of column names, then a line for each row. Nothing is quoted: the separator
/// becomes a blank in values, and their line breaks go.
std::string Serialize(char separator, const std::vector<LevelDesignData>& rows);
/// Reads rows. Columns may have the names of the header or those of the fields; others are skipped. Throws
/// for a row that is longer than the header.
std::vector<LevelDesignData> Deserialize(char separator, const std::string& text);

}  // namespace CsvSerializer

}  // namespace vantrel
