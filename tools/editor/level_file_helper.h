#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/result.h"
#include "game/level/levels/level_data.h"

namespace vantrel {

/// The name of a level's file: "lvl_7", "dc_lvl_12", "ndc_lvl_1" for beginners, or "lvl_7_easy" for a
/// variant.
struct LevelName {
    vantrel::GameType GameType{};
    bool IsNewbie = false;  ///< of the daily challenge
    int Number = 1;
    std::string Variant;

    std::string ToString() const;
    /// Reads the name as its author types it: "7", "7_easy" or a file's name. None for anything else, and so
    /// for every path.
    static std::optional<LevelName> Parse(std::string text);
    auto operator<=>(const LevelName&) const = default;
};

/// The levels as files, as they lie in content/levels. A file is never half written, and nothing outside of
/// the folder is touched. What is there and can't be read is somebody's level, too: nothing is written over
/// it.
class LevelFileHelper {
public:
    explicit LevelFileHelper(std::filesystem::path folder) : _folder(std::move(folder)) {}

    std::vector<LevelName> Names() const;
    /// The next level, or with -1 the one before. None at the end.
    std::optional<LevelName> FindNeighbour(const LevelName& name, int direction) const;
    /// Whether there is such a file, even one that can't be read now.
    bool Contains(const LevelName& name) const;
    /// What stands in the file; none without one, or while it can't be read.
    std::optional<std::string> TextOf(const LevelName& name) const;
    ResultOf<LevelData> TryLoadLevel(const LevelName& name) const;
    Result SaveLevel(const LevelName& name, const LevelData& level) const;
    /// Says whether the level can be won as its file will have it: there, tiles may stand in another order.
    static Result Check(const LevelData& level);

    /// Copies the levels of a range, or moves them, to the numbers from `MoveTo` on and to another variant.
    /// What lies there is replaced. Levels that are missing, or would replace themselves, are left out. Gives
    /// the number of levels that it has handled.
    struct Transfer {
        int From = 1, To = 1;
        int MoveTo = 0;  ///< 0 leaves the numbers as they are
        std::string VariantFrom, VariantTo;
        bool DeleteOriginal = false;
    };
    ResultOf<int> OverrideLevels(const Transfer& transfer) const;
    /// Removes the first board of each level of the range that has more than one. Gives how many levels have
    /// changed.
    ResultOf<int> RemoveFirstBoards(int from, int to, const std::string& variant = {}) const;

private:
    Result Write(const LevelName& name, std::string_view text) const;
    std::filesystem::path PathOf(const LevelName& name) const {
        return _folder / (name.ToString() + ".json");
    }

    const std::filesystem::path _folder;
};

}  // namespace vantrel
