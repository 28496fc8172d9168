/*
 * Turns what happens in play into analytics events for two receivers, the BI service and the
 * marketing service. Initialize subscribes to the gameplay feature; board 0 starts a level and
 * resets the counters, later boards and taps add to them, and the end of the level sends the
 * summary. The fields describe one level at a time and keep their values after it ends, until the
 * next one starts. Marks and play counts that must outlast the app are kept in the preferences.
 */
#include "game/reports/play_reports_feature.h"

#include "engine/base/clock.h"
#include "engine/storage/preferences.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "game/clock/date_time_utils.h"
#include "game/difficulty/dynamic_difficulty_feature.h"
#include "game/play/gameplay_controller.h"
#include "game/play/gameplay_feature.h"

namespace vantrel {

namespace {

/// Levels whose end is told by an event of its own, under the same name to both who count.
constexpr struct {
    int level;
    // Empty where a level has a marketing event but none for BI, as with 15 and 90.
    std::optional<BIAnalyticsEvent> event;
    MarketingAnalyticsEvent marketing;
} Milestones[] = {{15, {}, MarketingAnalyticsEvent::lvl15complete},
                  {20, BIAnalyticsEvent::lvl20complete, MarketingAnalyticsEvent::lvl20complete},
                  {30, BIAnalyticsEvent::lvl30complete, MarketingAnalyticsEvent::lvl30complete},
                  {35, BIAnalyticsEvent::lvl35complete, MarketingAnalyticsEvent::lvl35complete},
                  {40, BIAnalyticsEvent::lvl40complete, MarketingAnalyticsEvent::lvl40complete},
                  {45, BIAnalyticsEvent::lvl45complete, MarketingAnalyticsEvent::lvl45complete},
                  {50, BIAnalyticsEvent::lvl50complete, MarketingAnalyticsEvent::lvl50complete},
                  {55, BIAnalyticsEvent::lvl55complete, MarketingAnalyticsEvent::lvl55complete},
                  {60, BIAnalyticsEvent::lvl60complete, MarketingAnalyticsEvent::lvl60complete},
                  {90, {}, MarketingAnalyticsEvent::lvl90complete},
                  {100, {}, MarketingAnalyticsEvent::lvl100complete},
                  {110, {}, MarketingAnalyticsEvent::lvl110complete},
                  {150, {}, MarketingAnalyticsEvent::lvl150complete},
                  {230, {}, MarketingAnalyticsEvent::lvl230complete},
                  {400, {}, MarketingAnalyticsEvent::lvl400complete},
                  {1000, {}, MarketingAnalyticsEvent::lvl1000complete}};

Value::Map Describe(const GameplayTileData& tile) {
    return {
        {"tile_type", "Type" + std::to_string(tile.TileType)},
        {"brick_type", EnumName(tile.SpecialTileType)},
        {"stack_size", tile.StackSize},
        {"position", "(" + std::to_string(tile.Position.x) + ", " + std::to_string(tile.Position.y) + ")"}};
}

// Adds the difficulty values to the caller's properties. When no adjustment was applied, dd_active
// is the only one sent, so that unused numbers are not taken for real ones.
void DescribeDifficulty(const DynamicDifficultyCalculatedValues& values, Value::Map& properties) {
    properties.emplace_back("dd_active", values.WasApplied);
    if (!values.WasApplied) return;
    properties.insert(properties.end(), {{"dd_5_levels", values.VeryCloseRatio},
                                         {"dd_10_levels", values.CloseRatio},
                                         {"dd_50_levels", values.MidRatio},
                                         {"dd_100_levels", values.LongRatio},
                                         {"dd_win_ratio", values.CurrentRatio},
                                         {"dd_skill", values.Skill},
                                         {"dd_base_skill", values.BaseSkill}});
    // Compares the last board after and before the adjustment: 8 before and 10 after give 2. The
    // check for empty comes first because back() on an empty vector is undefined, and lists of
    // unequal length would not pair the same board.
    if (!values.AfterPerBoard.empty() && values.AfterPerBoard.size() == values.BeforePerBoard.size()) {
        properties.emplace_back("dd_unique_tile_delta",
                                values.AfterPerBoard.back() - values.BeforePerBoard.back());
    }
    properties.emplace_back("dd_total_wr_mod", values.Modifiers.winRatioMultiplier);
    properties.emplace_back("dd_total_skill_mod", values.Modifiers.skill);
}

}  // namespace

void PlayReportsFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    // The handlers hold this, so their subscriptions are kept in a member that Dispose clears.
    _subscriptions.push_back(gameplay->OnBoardChanged.Add([this](size_t board) { BoardStarted(board); }));
    _subscriptions.push_back(
        gameplay->OnTileTaken.Add([this](const GameplayTileData& tile) { TileTaken(tile); }));
    _subscriptions.push_back(gameplay->OnLevelEnded.Add([this](bool isWon) { LevelEnded(isWon); }));
}

Value PlayReportsFeature::GetMember(std::string_view key) const {
    if (key == "game_id") return _gameId;
    if (key == "game_type") return EnumName(GetFeature<GameplayFeature>()->CurrentGameType());
    // Boards count from 0 inside and from 1 in reports, so the first board is told as 1.
    if (key == "sub_level_number") return static_cast<int>(_board + 1);
    return {};
}

void PlayReportsFeature::Tell(BIAnalyticsEvent event, Value::Map properties) const {
    // A service that is not registered is passed over, and the event is dropped without an error.
    if (auto* analytics = Services()->Find<IBIAnalyticsService>())
        analytics->Emit(event, EventCategory::completed, std::move(properties));
}

void PlayReportsFeature::Tell(MarketingAnalyticsEvent event,
                              std::map<std::string, std::string> parameters) const {
    if (auto* marketing = Services()->Find<MarketingAnalyticsService>())
        marketing->SendEvent(event, std::move(parameters));
}

// The key's presence is the mark, not its text. Asking also sets it, so a second call with the
// same key gives false; call it just where the event is then sent.
bool PlayReportsFeature::IsFirst(const std::string& what) const {
    if (_preferences.Has(what)) return false;
    _preferences.SetText(what, "");
    return true;
}

int PlayReportsFeature::SecondsPlayed() const {
    // The cast drops the fraction: 59.9 seconds are told as 59.
    return static_cast<int>(GetService<MonoService>()->GetClock().Time() - _startTime);
}

// A new board means that the one before it was passed. In a level of three boards, board 1 reports
// sub-level 1 and board 2 reports sub-level 2; the third has no successor, so LevelEnded reports
// it after a win.
void PlayReportsFeature::BoardStarted(size_t board) {
    if (board == 0) return LevelStarted();
    BoardPassed(board - 1);
    _board = board;
}

void PlayReportsFeature::LevelStarted() {
    auto* gameplay = GetFeature<GameplayFeature>();
    _gameId = DateTimeUtils::GenerateRelativeTimestamp();
    _startTime = GetService<MonoService>()->GetClock().Time();
    _level = gameplay->CurrentLevel();
    _board = 0;
    _taps = 0;
    // Assigning replaces the subscription made for the level before. The gameplay controller and
    // its view must exist by the time board 0 is announced, as the rack is reached through them.
    _matches =
        gameplay->Controller()->View()->_rack->OnItemsMatched.Add([this](TileItemView&) { TripleMatched(); });

    // One counter for each level number, such as playcount12, raised before it is sent, so the
    // number includes the play that starts now.
    const std::string counter = "playcount" + std::to_string(_level);
    const int plays = _preferences.GetInt(counter) + 1;
    _preferences.SetInt(counter, plays);
    const std::map<std::string, std::string> parameters{{"level", std::to_string(_level)},
                                                        {"playcount", std::to_string(plays)}};
    Tell(_level == 1 ? MarketingAnalyticsEvent::level1_play : MarketingAnalyticsEvent::playlevel, parameters);
    Tell(MarketingAnalyticsEvent::gamestart, parameters);
    Value::Map properties{{"level", _level}, {"playcount", plays}};
    // Sent as text and left out for ordinary levels, while the end of a level sends the same key
    // as a boolean either way.
    if (gameplay->Level()->IsHardLevel) properties.emplace_back("is_hardlevel", "true");
    Tell(BIAnalyticsEvent::play_level, std::move(properties));
}

void PlayReportsFeature::TileTaken(const GameplayTileData& tile) {
    constexpr int lastWatchedLevel = 5;
    ++_taps;
    // The first tap of all is told whatever the level, so this stands before the return for levels
    // above 5.
    if (IsFirst("first_tap")) {
        Tell(BIAnalyticsEvent::first_tap, Describe(tile));
        Tell(MarketingAnalyticsEvent::first_tap);
    }
    if (_level > lastWatchedLevel) return;
    Value::Map properties = Describe(tile);
    properties.emplace_back("tap_counter", _taps);
    Tell(BIAnalyticsEvent::tile_tapped, std::move(properties));
}

void PlayReportsFeature::TripleMatched() {
    // Each receiver has a mark of its own, so setting one does not silence the other.
    if (IsFirst("first_match")) Tell(BIAnalyticsEvent::first_match);
    if (IsFirst("first_triple")) Tell(MarketingAnalyticsEvent::first_triple);
}

void PlayReportsFeature::BoardPassed(size_t board) const {
    // A level with a single board has no sub-levels to tell of. For the first of three boards this
    // sends number 1 and total 3.
    const auto boards = static_cast<int>(GetFeature<GameplayFeature>()->Level()->BoardsList.size());
    if (boards > 1) {
        Tell(BIAnalyticsEvent::sublevel_passed,
             {{"sub_level_number", static_cast<int>(board + 1)}, {"total_sub_levels", boards}});
    }
}

void PlayReportsFeature::LevelEnded(bool isWon) {
    if (isWon) BoardPassed(_board);
    ReportMilestone(_level);
    const Value::Map result{{"success", isWon}, {"level_duration", SecondsPlayed()}};
    if (_level == 1) Tell(BIAnalyticsEvent::egs_level1, result);
    Tell(MarketingAnalyticsEvent::egs, {{"success", isWon ? "True" : "False"}});
    // Copied, since result is const and level 1 has already sent it in its short form.
    Value::Map properties = result;
    properties.emplace_back("is_hardlevel", GetFeature<GameplayFeature>()->Level()->IsHardLevel);
    DescribeDifficulty(GetFeature<DynamicDifficultyFeature>()->Values(), properties);
    properties.emplace_back("completed_level", _level);
    Tell(BIAnalyticsEvent::egs, std::move(properties));
}

void PlayReportsFeature::ReportMilestone(int level) const {
    for (const auto& milestone : Milestones) {
        if (milestone.level != level) continue;
        if (milestone.event) Tell(*milestone.event);
        Tell(milestone.marketing);
    }
}

}  // namespace vantrel
