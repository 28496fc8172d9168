#include "game/level/play/gameplay_analytics_controller.h"

#include <algorithm>
#include <boost/describe/enum_to_string.hpp>

#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/ads/ads_service.h"
#include "framework/controllers/controller_factory.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

namespace {

using BI = BIAnalyticsEvent;
using Marketing = MarketingAnalyticsEvent;

constexpr std::pair<int, BI> Milestones[] = {
    {20, BI::lvl20complete}, {30, BI::lvl30complete}, {35, BI::lvl35complete}, {40, BI::lvl40complete},
    {45, BI::lvl45complete}, {50, BI::lvl50complete}, {55, BI::lvl55complete}, {60, BI::lvl60complete}};
constexpr std::pair<int, Marketing> MarketingMilestones[] = {
    {15, Marketing::lvl15complete},    {20, Marketing::lvl20complete},   {30, Marketing::lvl30complete},
    {35, Marketing::lvl35complete},    {40, Marketing::lvl40complete},   {45, Marketing::lvl45complete},
    {50, Marketing::lvl50complete},    {55, Marketing::lvl55complete},   {60, Marketing::lvl60complete},
    {90, Marketing::lvl90complete},    {100, Marketing::lvl100complete}, {110, Marketing::lvl110complete},
    {150, Marketing::lvl150complete},  {230, Marketing::lvl230complete}, {400, Marketing::lvl400complete},
    {1000, Marketing::lvl1000complete}};

const Engine& EngineOf(const ServiceResolver& services) {
    return services.Resolve<ControllerFactory>()->GetScene().Engine();
}

}  // namespace

void GameplayAnalyticsController::OnLevelRequested(int number, GameType gameType,
                                                   const std::string& countedAs, Value::Map more) {
    _number = number;
    _gameType = gameType;
    _playCountKey = "playcount" + countedAs;
    _gameId = ToUnixMs(DateTimeUtils::GetUtcNow());
    const int count = EngineOf(_services).preferences->GetInt(_playCountKey, 1);
    TrackEvent(number == 1 ? Marketing::level1_play : Marketing::playlevel,
               {{"level", std::to_string(number)}, {"playcount", std::to_string(count)}});
    if (auto* analytics = _services.Find<IBIAnalyticsService>()) analytics->GameId = _gameId;
    SendBIPlayLevelAnalytics(EventCategory::intent, nullptr, std::move(more));
}

void GameplayAnalyticsController::OnStartLevel(const GameplayLevel* level, Value::Map more) {
    if (!level) return SendBIPlayLevelAnalytics(EventCategory::failed, nullptr, std::move(more));
    Preferences& preferences = *EngineOf(_services).preferences;
    const int count = preferences.GetInt(_playCountKey, 0) + 1;
    preferences.SetInt(_playCountKey, count);
    // Nobody comes back to the level before, and its count would be kept for ever.
    preferences.Delete("playcount" + std::to_string(_number - 1));
    _levelStartTime = EngineOf(_services).clock->Time();
    _tapCounter = 0;
    TrackEvent(Marketing::gamestart,
               {{"level", std::to_string(_number)}, {"playcount", std::to_string(count)}});
    SendBIPlayLevelAnalytics(EventCategory::completed, level, std::move(more));
}

/// The zen zone tells of its tries itself.
void GameplayAnalyticsController::SendBIPlayLevelAnalytics(EventCategory category, const GameplayLevel* level,
                                                           Value::Map more) const {
    if (_gameType == GameType::ZenZone) return;
    const GameplayBoard* first = level ? &level->BoardsList[0] : nullptr;
    Value::Map properties{
        {"level", _number},
        {"yy_tile_amount", first ? first->GetSpecialTilesCount(SpecialTileType::Yin) * 2 : 0},
        {"playcount", EngineOf(_services).preferences->GetInt(_playCountKey, 1)},
        {"game_id", _gameId},
        {"game_type", boost::describe::enum_to_string(_gameType, "")}};
    if (first) {
        if (_gameType == GameType::DailyChallenge || _gameType == GameType::SamuraiBlitz)
            properties.emplace_back("total_sub_levels", std::to_string(level->BoardsList.size()));
        if (_gameType == GameType::CoinRush) {
            properties.emplace_back("coins_available",
                                    first->GetSpecialTilesCount(SpecialTileType::Reward) / 3);
            properties.emplace_back("timer", level->Time);
        }
        if (std::ranges::any_of(first->TilesList, [](const TilePtr& tile) {
                return tile->HasSpecialTileEffect(SpecialTileEffect::TickingBomb);
            }))
            properties.emplace_back("has_bomb", "true");
        if (level->IsHardLevel) properties.emplace_back("is_hardlevel", "true");
    }
    properties.insert(properties.end(), more.begin(), more.end());
    TrackEvent(BI::play_level, category, std::move(properties));
}

int GameplayAnalyticsController::Duration() const {
    return static_cast<int>(EngineOf(_services).clock->Time() - _levelStartTime);
}

void GameplayAnalyticsController::SendMilestones(bool isWon) const {
    if (_number == 1)
        TrackEvent(BI::egs_level1,
                   {{"success", isWon}, {"level_duration", Duration()}, {"game_id", _gameId}});
    for (const auto& [level, event] : Milestones) {
        if (level == _number) TrackEvent(event);
    }
    for (const auto& [level, event] : MarketingMilestones) {
        if (level == _number) TrackEvent(event);
    }
}

void GameplayAnalyticsController::GameOverAnalytics(bool isWon, Value::Map more) {
    SendMilestones(isWon);
    TrackEvent(Marketing::egs, {{"success", isWon ? "True" : "False"}});
    Value::Map all{{"success", isWon}, {"level_duration", Duration()}, {"game_id", _gameId}};
    all.insert(all.end(), more.begin(), more.end());
    const auto* ads = _services.Find<AdsService>();
    all.emplace_back("completed_level", _number);
    all.emplace_back("double_reward_ad", ads && ads->CanShowAdOnLevel(_number));
    TrackEvent(BI::egs, std::move(all));
}

void GameplayAnalyticsController::OnTouched(const GameplayTileData& tile) {
    constexpr int lastWatchedLevel = 5;
    ++_tapCounter;
    const Value::Map properties{
        {"tap_counter", _tapCounter},
        {"tile_type", tile.TileType == 0 ? "Undefined" : "Type" + std::to_string(tile.TileType)},
        {"brick_type", boost::describe::enum_to_string(tile.SpecialTileType, "")},
        {"stack_size", tile.StackSize},
        {"position", "(" + std::to_string(tile.Position.x) + ", " + std::to_string(tile.Position.y) + ")"},
        {"game_id", _gameId}};
    Preferences& preferences = *EngineOf(_services).preferences;
    if (!preferences.Has("first_tap")) {
        TrackEvent(BI::first_tap, {properties.begin() + 1, properties.end()});
        TrackEvent(Marketing::first_tap);
        preferences.SetText("first_tap", "");
    }
    if (_number <= lastWatchedLevel) TrackEvent(BI::tile_tapped, properties);
}

void GameplayAnalyticsController::SendCompleteSubLevelAnalytics(size_t board, size_t boardsCount) {
    if (_gameType == GameType::Default && boardsCount == 1) return;
    TrackEvent(BI::sublevel_passed,
               {{"sub_level_number", board + 1}, {"total_sub_levels", boardsCount}, {"game_id", _gameId}});
}

void GameplayAnalyticsController::OnMatch() {
    Preferences& preferences = *EngineOf(_services).preferences;
    if (preferences.Has("first_match")) return;
    TrackEvent(BI::first_match, {{"game_id", _gameId}});
    TrackEvent(Marketing::first_triple);
    preferences.SetText("first_match", "");
}

}  // namespace vantrel
