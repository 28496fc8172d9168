// Plays levels many times as an average player would, so that their author knows how hard they are.

#include <cstdio>
#include <cstdlib>
#include <exception>

#include "engine/base/random.h"
#include "engine/bundles/assets.h"
#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "framework/core/result.h"
#include "game/level/levels/level_drawing.h"
#include "tools/player/board_player.h"

namespace vantrel {
namespace {

/// The level's share of won deals, and that of each of its boards, in percent.
std::string Judge(const LevelData& level, int number, int deals, const GameplayTileIconsConfig& icons) {
    // A level that breaks the rules is not played; the broken rule is printed in place of the
    // shares.
    if (const Result rules = level.Validate(); rules.Failed()) return rules.ToString();
    int won = 0;
    std::vector<int> wonBoards(level.BoardsList.size());
    for (int deal = 1; deal <= deals; ++deal) {
        // Each deal has a seed of its own that is the same in each run, so results can be compared
        // after a level was changed: deal 3 of level 12 uses 3012.
        Random random(static_cast<uint64_t>(deal) * 1000 + static_cast<uint64_t>(number));
        // The level is built anew for each deal, since playing uses up its tiles.
        GameplayLevel play(level, random);
        DealLevel(play, number, static_cast<uint64_t>(deal), icons, random);
        bool isWon = true;
        for (size_t i = 0; i < wonBoards.size(); ++i) {
            // Later boards are played even after a loss, so that each board's share is out of all
            // deals. The level itself is won only if all its boards are.
            const bool isBoardWon = PlayByEye(play.BoardsList[i], random);
            wonBoards[i] += isBoardWon ? 1 : 0;
            isWon = isWon && isBoardWon;
        }
        won += isWon ? 1 : 0;
    }
    // Whole percents, rounded down: 2 wins in 3 deals give 66.
    std::string text = std::to_string(100 * won / deals) + " % (";
    for (size_t i = 0; i < wonBoards.size(); ++i)
        text += (i == 0 ? "" : " ") + std::to_string(100 * wonBoards[i] / deals);
    return text + ")" + (level.IsHardLevel ? " hard" : "") + (level.IsCoinRush ? " coin rush" : "");
}

}  // namespace
}  // namespace vantrel

int main(int argc, char** argv) {
    using namespace vantrel;
    Assets assets;
    GameplayTileIconsConfig icons;
    // Stays 0 without a level file or with a count that is no number. The test for it comes first
    // below, so argv[1] is not touched when it may be absent.
    const int deals = argc > 3 ? std::atoi(argv[2]) : 0;
    if (deals < 1 || !assets.OpenPacked(argv[1]) ||
        !FromJson(*assets.FindData("config", "DefaultTileIconsConfig"), icons)) {
        std::puts("play_levels PACKED_CONTENT DEALS content/levels/lvl_1.json ...");
        return 2;
    }
    icons.Initialize();
    for (int i = 3; i < argc; ++i) {
        const std::string name = std::filesystem::path(argv[i]).stem();
        constexpr std::string_view road = "lvl_";
        // A level number for boards beside the main road, whose players are further on.
        constexpr int advanced = 21;
        // "lvl_12" gives 12. Any other name gives 21, which DealLevel treats as past its limit of
        // 20.
        const int number = name.starts_with(road) ? std::atoi(name.c_str() + road.size()) : advanced;
        try {
            const LevelData level = ReadLevelFile(ReadFile(argv[i]).value_or(""));
            std::printf("%s: %s\n", name.c_str(), Judge(level, number, deals, icons).c_str());
        } catch (const std::exception& error) {
            std::printf("%s: %s\n", name.c_str(), error.what());
        }
        // Long runs show each level as soon as it is done, even when the output goes to a file or
        // a pipe.
        std::fflush(stdout);
    }
}
