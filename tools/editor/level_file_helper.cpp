#include "tools/editor/level_file_helper.h"

#include <algorithm>

#include "engine/base/lower_case.h"
#include "engine/storage/files.h"
#include "game/level/levels/level_drawing.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

constexpr GameType GameTypes[] = {GameType::Default, GameType::DailyChallenge, GameType::TapIntoItChallenge,
                                  GameType::ZenZone, GameType::SamuraiBlitz,   GameType::CoinRush};

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

}  // namespace

std::string LevelName::ToString() const {
    const std::string level = std::to_string(Number) + (Variant.empty() ? "" : "_" + Variant);
    return IsNewbie ? GetDCLevelName(level, true) : GetLevelName(level, GameType);
}

std::optional<LevelName> LevelName::Parse(std::string text) {
    std::erase(text, ' ');
    text = LowerCase(text);
    LevelName name;
    const auto takeOff = [&text](const std::string& prefix) {
        const bool isThere = text.starts_with(prefix);
        if (isThere) text.erase(0, prefix.size());
        return isThere;
    };
    name.IsNewbie = takeOff(GetDCLevelName("", true));
    if (name.IsNewbie) {
        name.GameType = vantrel::GameType::DailyChallenge;
    } else {
        const auto* type =
            std::ranges::find_if(GameTypes, [&](auto one) { return takeOff(GetLevelName("", one)); });
        if (type != std::end(GameTypes)) name.GameType = *type;
    }
    const auto end = std::ranges::find_if_not(text, IsDigit);
    const std::string number(text.begin(), end);
    if (number.empty() || number.size() > 6 || number[0] == '0') return std::nullopt;
    name.Number = std::stoi(number);
    if (end == text.end()) return name;
    name.Variant.assign(end + 1, text.end());
    const bool isWord =
        std::ranges::all_of(name.Variant, [](char c) { return IsDigit(c) || (c >= 'a' && c <= 'z'); });
    if (*end != '_' || name.Variant.empty() || name.Variant.size() > 20 || !isWord) return std::nullopt;
    return name;
}

std::vector<LevelName> LevelFileHelper::Names() const {
    std::vector<LevelName> names;
    std::error_code error;
    for (const auto& file : fs::directory_iterator(_folder, error)) {
        const auto name = LevelName::Parse(file.path().stem());
        if (name && file.path() == PathOf(*name)) names.push_back(*name);
    }
    std::ranges::sort(names);
    return names;
}

std::optional<LevelName> LevelFileHelper::FindNeighbour(const LevelName& name, int direction) const {
    const std::vector<LevelName> names = Names();
    auto next = std::ranges::lower_bound(names, name);
    if (direction < 0) {
        if (next == names.begin()) return std::nullopt;
        --next;
    } else if (next != names.end() && *next == name) {
        ++next;
    }
    return next == names.end() ? std::nullopt : std::optional(*next);
}

bool LevelFileHelper::Contains(const LevelName& name) const { return IsThere(PathOf(name)); }

std::optional<std::string> LevelFileHelper::TextOf(const LevelName& name) const {
    return ReadFile(PathOf(name));
}

ResultOf<LevelData> LevelFileHelper::TryLoadLevel(const LevelName& name) const {
    const auto text = TextOf(name);
    if (!text)
        return ResultOf<LevelData>::Failure(Contains(name) ? name.ToString() + " can't be read."
                                                           : "There is no level " + name.ToString() + ".");
    try {
        return ResultOf(ReadLevelFile(*text));
    } catch (const std::runtime_error& fault) {
        return ResultOf<LevelData>::Failure("Can't load level " + name.ToString() + ": " + fault.what() +
                                            ".");
    }
}

Result LevelFileHelper::SaveLevel(const LevelName& name, const LevelData& level) const {
    return Write(name, WriteLevelFile(level));
}

Result LevelFileHelper::Check(const LevelData& level) {
    try {
        return ReadLevelFile(WriteLevelFile(level)).Validate();
    } catch (const std::runtime_error& fault) {
        return Result::Failure(fault.what());
    }
}

Result LevelFileHelper::Write(const LevelName& name, std::string_view text) const {
    const bool isUnreadable = !TextOf(name) && Contains(name);
    if (!isUnreadable && WriteSharedFile(PathOf(name), text)) return {};
    return Result::Failure(name.ToString() + " can't be " + (isUnreadable ? "read" : "written") +
                           ". The file is as it was.");
}

ResultOf<int> LevelFileHelper::OverrideLevels(const Transfer& transfer) const {
    const int offset = transfer.MoveTo ? transfer.MoveTo - transfer.From : 0;
    std::vector<int> numbers;
    for (const LevelName& name : Names()) {
        if (name.GameType == GameType::Default && name.Variant == transfer.VariantFrom &&
            name.Number >= transfer.From && name.Number <= transfer.To)
            numbers.push_back(name.Number);
    }
    // A range that moves up into itself begins at its end, or it would copy what it has just written.
    if (offset > 0) std::ranges::reverse(numbers);
    ResultOf<int> handled;
    for (const int number : numbers) {
        const LevelName from{.Number = number, .Variant = transfer.VariantFrom},
            to{.Number = number + offset, .Variant = transfer.VariantTo};
        if (from == to || to.Number < 1) continue;
        const auto text = TextOf(from);
        const Result written = text ? Write(to, *text) : Result::Failure(from.ToString() + " can't be read.");
        if (written.Failed()) {
            handled.AddResult(written);
            return handled;
        }
        ++handled.Data;
        std::error_code error;
        if (transfer.DeleteOriginal && !fs::remove(PathOf(from), error)) {
            handled.SetFailure(from.ToString() + " can't be deleted.");
            return handled;
        }
    }
    return handled;
}

ResultOf<int> LevelFileHelper::RemoveFirstBoards(int from, int to, const std::string& variant) const {
    ResultOf<int> handled;
    for (const LevelName& name : Names()) {
        if (name.GameType != GameType::Default || name.Variant != variant || name.Number < from ||
            name.Number > to)
            continue;
        ResultOf<LevelData> level = TryLoadLevel(name);
        if (level.Failed()) {
            handled.AddMessage(level.Messages().front());
            continue;
        }
        auto& boards = level.Data.BoardsList;
        if (boards.size() < 2) continue;
        boards.erase(boards.begin());
        const Result saved = SaveLevel(name, level.Data);
        handled.AddResult(saved);
        if (saved.Failed()) return handled;
        ++handled.Data;
    }
    return handled;
}

}  // namespace vantrel
