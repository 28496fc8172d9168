/*
 * Computes the boards of a weekly contest, a timed run and an all-time list. Nothing is stored for
 * the rivals: their scores follow from the rival's number, the week or cycle and the current time.
 * Only the player's side is kept, inside the player's own value under `weeks`, `level`, `counted`
 * and `run`. Wins come in through CountWonLevels and NoteRun, the board functions mix them with
 * the rivals and sort, and EndContest and EndRun clear what is over.
 */
#include "standin/contest.h"

#include <algorithm>
#include <cstdlib>

namespace vantrel {

namespace {

constexpr int64_t DayMs = 86'400'000, WeekMs = 7 * DayMs;
constexpr int64_t FirstMonday = 4 * DayMs;  ///< 1970 began on a Thursday

struct Rival {
    const char *name, *avatar;
};
constexpr Rival Rivals[] = {
    {"Aiko", "garden_bee"},      {"Ben", "garden_bamboo"},     {"Chiyo", "avatar_panda"},
    {"Dana", "garden_tulip"},    {"Emil", "tea_cup"},          {"Fumi", "tea_dango"},
    {"Greta", "garden_ladybug"}, {"Haru", "avatar_fox"},       {"Ines", "garden_hibiscus"},
    {"Jun", "tea_pot"},          {"Kira", "garden_butterfly"}, {"Leo", "garden_herb"},
    {"Mika", "tea_sushi"},       {"Noor", "garden_maple"},     {"Otto", "garden_mushroom"},
    {"Pia", "tea_ramen"},        {"Ren", "tea_onigiri"},       {"Suki", "garden_rose"},
    {"Tomo", "avatar_hare"}};

// Week 0 starts on the first Monday of 1970: day 4 gives 0, day 11 gives 1. The division rounds
// toward zero, so the days of 1970 before that Monday fall into week 0 as well.
int64_t WeekOf(int64_t ms) { return (ms - FirstMonday) / WeekMs; }
int64_t StartOf(int64_t week) { return FirstMonday + week * WeekMs; }

/// From 0 up to `limit`, always the same for a rival in a contest.
int64_t ChanceOf(size_t rival, int64_t contest, int64_t limit) {
    // Each pair of contest and rival gets a number of its own as long as rivals stay below 1000;
    // the largest one used here is 399.
    uint64_t chance = static_cast<uint64_t>(contest) * 1000 + rival;
    chance = (chance ^ (chance >> 7)) * 0x9E3779B97F4A7C15u;
    // The shift leaves 24 bits, so the cast cannot turn negative and the remainder lies between 0
    // and `limit` - 1.
    return static_cast<int64_t>(chance >> 40) % limit;
}

// A whole week is worth 3 to 47 levels to a rival, and the part of the week gone by decides how
// many show: of 10 levels, 5 at half time. The clamp freezes the score once the week is over, so
// the board of an ended contest no longer moves. Dividing first would round the part down to 0.
int64_t ScoreOf(size_t rival, int64_t week, int64_t nowMs) {
    const int64_t wholeWeek = 3 + ChanceOf(rival, week, 45);
    return wholeWeek * std::clamp<int64_t>(nowMs - StartOf(week), 0, WeekMs) / WeekMs;
}

int64_t WonIn(const Value& player, int64_t week) {
    const Value* weeks = player.Find("weeks");
    const Value* won = weeks ? weeks->Find(std::to_string(week)) : nullptr;
    return won ? static_cast<int64_t>(won->Number()) : 0;
}

/// The first week in which the player has won levels and not yet taken a prize, so that none is left out. If
/// all are taken, this week.
int64_t ContestOf(const Value& player, int64_t nowMs) {
    int64_t first = WeekOf(nowMs);
    const Value* weeks = player.Find("weeks");
    const auto* won = weeks ? weeks->As<Value::Map>() : nullptr;
    // Weeks at 0 are passed over, since EndContest leaves them so. With 2899 at 0, 2900 at 2 and
    // 2901 at 1, week 2900 comes first.
    for (size_t i = 0; won && i < won->size(); ++i) {
        const int64_t week = std::atoll((*won)[i].first.c_str());
        if (WonIn(player, week) > 0) first = std::min(first, week);
    }
    return first;
}

/// A rival's time in milliseconds. Twice a day each of them gets faster, up to the last day.
int64_t RunTimeOf(size_t rival, int64_t cycleEnd, int64_t nowMs) {
    constexpr int64_t fastest = 58'000, spread = 95'000, halfDay = DayMs / 2, hour = DayMs / 24;
    const int64_t best = fastest + ChanceOf(rival, cycleEnd / DayMs, spread);
    // The extra hours, 0 to 11, let the rivals get faster at different times. They stay below half
    // a day, so at the end of the cycle everyone has reached `best`. With a `best` of 80'000,
    // three days or more before the end give 110'000.
    const int64_t left = cycleEnd - nowMs + static_cast<int64_t>(rival % 12) * hour;
    return best + best * std::clamp<int64_t>(left / halfDay, 0, 6) / 16;
}

int64_t RunField(const Value& player, const char* field) {
    const Value* run = player.Find("run");
    const Value* value = run ? run->Find(field) : nullptr;
    return value ? static_cast<int64_t>(value->Number()) : 0;
}

void AddRow(Value::List& board, Value userId, int64_t score) {
    board.push_back(Value::Map{{"userId", std::move(userId)}, {"score", score}});
}

constexpr char RivalId[] = "rival";

Value IdOf(const Value& player) { return player.Find("userId") ? *player.Find("userId") : Value(""); }

/// `sign` 1 puts small scores first, -1 large ones.
Value BoardOf(Value::List rows, double sign, const std::string& channel, int64_t endsInMs) {
    // Equal scores keep the order in which they were added. The player's row is added first and so
    // stands above rivals with the same score.
    std::ranges::stable_sort(rows, [sign](const Value& a, const Value& b) {
        return sign * a.Find("score")->Number() < sign * b.Find("score")->Number();
    });
    return Value::Map{{"status", endsInMs > 0 ? "ongoing" : "ended"},
                      {"channel", channel},
                      {"endsInMs", endsInMs},
                      {"leaderboard", std::move(rows)}};
}

/// Whether a win is new. A game that has not got our answer sends its wins again, so the times of the last
/// ones are kept.
bool IsNew(Value& counted, const Value& timestamp) {
    constexpr size_t most = 200;  // games send up to a hundred at once
    if (!counted.As<Value::List>()) counted = Value::List();
    auto& times = *counted.As<Value::List>();
    const auto isSame = [&](const Value& other) { return other.Number() == timestamp.Number(); };
    if (std::ranges::any_of(times, isSame)) return false;
    // The oldest time goes first. 200 holds two full sends of a hundred, so one that is repeated
    // after the next is still recognised.
    if (times.size() >= most) times.erase(times.begin());
    times.push_back(timestamp);
    return true;
}

}  // namespace

void CountWonLevels(Value& player, const Value& entries, int64_t nowMs) {
    const auto* list = entries.As<Value::List>();
    if (!list) return;
    for (const Value& entry : *list) {
        const Value* timestamp = entry.Find("timestamp");
        // IsNew also stores the time, so ask it just once for an entry. An entry without a
        // timestamp can't be told from a repeated one and changes neither the level nor a current
        // contest.
        if (timestamp && !IsNew(player["counted"], *timestamp)) continue;
        const int64_t week = timestamp ? WeekOf(static_cast<int64_t>(timestamp->Number())) : -1;
        if (const Value* level = entry.Find("level"); level && timestamp) {
            const Value* best = player.Find("level");
            // The level never falls, in whatever order the wins arrive; a player without one
            // starts from 1.
            player["level"] = std::max(level->Number(), best ? best->Number() : 1);
        }
        // A win older than last week has raised the level above but enters no contest.
        if (week == WeekOf(nowMs) || week == WeekOf(nowMs) - 1)
            player["weeks"][std::to_string(week)] = WonIn(player, week) + 1;
    }
}

Value WeeklyBoard(const Value& player, int64_t nowMs) {
    const int64_t week = ContestOf(player, nowMs);
    Value::List rows;
    if (const int64_t won = WonIn(player, week); won > 0) {
        AddRow(rows, IdOf(player), won);
        for (size_t i = 0; i < std::size(Rivals); ++i)
            AddRow(rows, RivalId + std::to_string(i), ScoreOf(i, week, nowMs));
    }
    return BoardOf(std::move(rows), -1, "week-" + std::to_string(week),
                   std::max<int64_t>(StartOf(week + 1) - nowMs, 0));
}

Value AllTimeBoard(const Value& player, bool isCountry) {
    constexpr size_t worldSize = 400, countrySize = 150;
    const Value* level = player.Find("level");
    Value::List rows;
    AddRow(rows, IdOf(player), level ? static_cast<int64_t>(level->Number()) : 1);
    for (size_t i = 0; i < (isCountry ? countrySize : worldSize); ++i) {
        // Grows with the square of the number: 0 for the first, 370 for number 149 and 2653 for
        // number 399, so the world's board reaches much higher than the country's.
        const auto diligence = static_cast<int64_t>(i * i / 60);
        // Others than the week's rivals, who win more levels in one than the last ones here have in all.
        AddRow(rows, RivalId + std::to_string(std::size(Rivals) + i), 3 + diligence + ChanceOf(i, 0, 12));
    }
    return BoardOf(std::move(rows), -1, "", 0);
}

Value RivalProfile(std::string_view userId) {
    constexpr size_t frames = 5;
    if (!userId.starts_with(RivalId)) return {};
    const auto number =
        static_cast<size_t>(std::atoll(std::string(userId.substr(sizeof RivalId - 1)).c_str()));
    // Numbers beyond the list go round it again with an initial and another picture. `rival40` is
    // round 2: entry 2 gives Chiyo, entry 42 % 19 = 4 gives Emil, so the name is "Chiyo E" with
    // the picture `tea_cup`. In round 0 both entries are the same.
    const size_t round = number / std::size(Rivals);
    const Rival& rival = Rivals[number % std::size(Rivals)];
    const Rival& other = Rivals[(number + round) % std::size(Rivals)];
    // Some have never chosen a name.
    const bool isNamed = round == 0 || number % 7 != 0;
    const std::string name = round == 0 ? rival.name : std::string(rival.name) + " " + other.name[0];
    return Value::Map{{"displayName", isNamed ? name : ""},
                      {"profilePicture", other.avatar},
                      {"profileFrame", "profile_frame_" + std::to_string(number % frames + 1)}};
}

void EndContest(Value& player, int64_t nowMs) {
    // The week stays as a 0, which makes ContestOf move on to the next one that waits. The week
    // that is on is left alone, so asking too early costs no wins.
    if (const int64_t week = ContestOf(player, nowMs); week != WeekOf(nowMs))
        player["weeks"][std::to_string(week)] = 0;
}

void NoteRun(Value& player, int64_t time, int64_t cycleEnd, int64_t nowMs) {
    const int64_t end = RunField(player, "end"), best = RunField(player, "time");
    if (time <= 0 || (end != 0 && end <= nowMs)) return;  // the prize of the last run comes first
    // Within one cycle the faster time stays: 90'000 after 80'000 changes nothing. A time from
    // another cycle is replaced, even by a slower one.
    player["run"] = Value::Map{{"end", cycleEnd}, {"time", end == cycleEnd ? std::min(best, time) : time}};
}

Value RunBoard(const Value& player, int64_t cycleEnd, int64_t nowMs) {
    const int64_t ownEnd = RunField(player, "end");
    // The rivals' times are drawn for the same end as the player's run, so the board compares
    // times of one cycle.
    const int64_t end = ownEnd != 0 ? ownEnd : cycleEnd;
    Value::List rows;
    if (ownEnd != 0) AddRow(rows, IdOf(player), RunField(player, "time"));
    for (size_t i = 0; i < std::size(Rivals); ++i)
        AddRow(rows, RivalId + std::to_string(i), RunTimeOf(i, end, nowMs));
    return BoardOf(std::move(rows), 1, "run-" + std::to_string(end), std::max<int64_t>(end - nowMs, 0));
}

void EndRun(Value& player, int64_t nowMs) {
    // Without a run the end reads as 0 and this holds too, which merely leaves the field empty.
    if (RunField(player, "end") <= nowMs) player["run"] = Value();
}

}  // namespace vantrel
