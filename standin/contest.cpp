#include "standin/contest.h"

#include <algorithm>

namespace vantrel {

namespace {

constexpr int64_t DayMs = 86'400'000, WeekMs = 7 * DayMs;
constexpr int64_t FirstMonday = 4 * DayMs;  ///< 1970 began on a Thursday

struct Rival {
    const char *name, *avatar;
};
constexpr Rival Rivals[] = {
    {"Aiko", "garden_bee"},      {"Ben", "pond_frog"},         {"Chiyo", "pond_swan"},
    {"Dana", "garden_tulip"},    {"Emil", "fruit_pear"},       {"Fumi", "tea_dango"},
    {"Greta", "garden_ladybug"}, {"Haru", "pond_fish"},        {"Ines", "fruit_cherries"},
    {"Jun", "festival_lantern"}, {"Kira", "garden_butterfly"}, {"Leo", "pond_turtle"},
    {"Mika", "sweets_donut"},    {"Noor", "garden_maple"},     {"Otto", "pond_snail"},
    {"Pia", "fruit_strawberry"}, {"Ren", "tea_onigiri"},       {"Suki", "garden_rose"},
    {"Tomo", "pond_crab"}};

int64_t WeekOf(int64_t ms) { return (ms - FirstMonday) / WeekMs; }
int64_t StartOf(int64_t week) { return FirstMonday + week * WeekMs; }

int64_t ScoreOf(size_t rival, int64_t week, int64_t nowMs) {
    uint64_t chance = static_cast<uint64_t>(week) * 1000 + rival;
    chance = (chance ^ (chance >> 7)) * 0x9E3779B97F4A7C15u;
    const int64_t wholeWeek = 3 + static_cast<int64_t>(chance >> 40) % 45;
    return wholeWeek * std::clamp<int64_t>(nowMs - StartOf(week), 0, WeekMs) / WeekMs;
}

int64_t WonIn(const Value& player, int64_t week) {
    const Value* weeks = player.Find("weeks");
    const Value* won = weeks ? weeks->Find(std::to_string(week)) : nullptr;
    return won ? static_cast<int64_t>(won->Number()) : 0;
}

/// The last one before this week in which the player has won something, else this week's.
int64_t ContestOf(const Value& player, int64_t nowMs) {
    const int64_t now = WeekOf(nowMs);
    return WonIn(player, now - 1) > 0 ? now - 1 : now;
}

}  // namespace

void CountWonLevels(Value& player, const Value& entries, int64_t nowMs) {
    const auto* list = entries.As<Value::List>();
    if (!list) return;
    for (const Value& entry : *list) {
        const Value* timestamp = entry.Find("timestamp");
        const int64_t week = timestamp ? WeekOf(static_cast<int64_t>(timestamp->Number())) : -1;
        if (week == WeekOf(nowMs) || week == WeekOf(nowMs) - 1)
            player["weeks"][std::to_string(week)] = WonIn(player, week) + 1;
    }
}

Value WeeklyBoard(const Value& player, int64_t nowMs) {
    const int64_t week = ContestOf(player, nowMs);
    Value::List board;
    const auto add = [&](Value userId, int64_t score, const char* name, const char* avatar) {
        board.push_back(Value::Map{
            {"userId", std::move(userId)}, {"score", score}, {"name", name}, {"avatarName", avatar}});
    };
    add(player.Find("userId") ? *player.Find("userId") : Value(""), WonIn(player, week), "", "");
    for (size_t i = 0; i < std::size(Rivals); ++i) {
        add("rival" + std::to_string(i), ScoreOf(i, week, nowMs), Rivals[i].name, Rivals[i].avatar);
    }
    std::stable_sort(board.begin(), board.end(), [](const Value& a, const Value& b) {
        return a.Find("score")->Number() > b.Find("score")->Number();
    });
    const bool isOver = week != WeekOf(nowMs);
    return Value::Map{{"status", isOver ? "ended" : "ongoing"},
                      {"channel", "week-" + std::to_string(week)},
                      {"endsInMs", isOver ? int64_t{0} : StartOf(week + 1) - nowMs},
                      {"leaderboard", std::move(board)}};
}

void EndContest(Value& player, int64_t nowMs) {
    if (const int64_t week = ContestOf(player, nowMs); week != WeekOf(nowMs))
        player["weeks"][std::to_string(week)] = 0;
}

}  // namespace vantrel
