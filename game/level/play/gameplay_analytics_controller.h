#pragma once

#include <string>

#include "framework/analytics/analytics_events.h"
#include "framework/core/service_resolver.h"

namespace vantrel {

enum class GameType;
struct GameplayLevel;
struct GameplayTileData;

/// Reports how levels go: which are begun, how often, how long they take, and how they end.
class GameplayAnalyticsController {
public:
    explicit GameplayAnalyticsController(const ServiceResolver& services) : _services(services) {}

    /// Begins to count a play that has been asked for. It gets a number of its own, the next one too. How
    /// often it is played is counted under `countedAs`. `more` is what others know about this play, here and
    /// below.
    void OnLevelRequested(int number, GameType gameType, const std::string& countedAs, Value::Map more);
    /// Reports the beginning; without a level when it could not be loaded.
    void OnStartLevel(const GameplayLevel* level, Value::Map more);
    void GameOverAnalytics(bool isWon, Value::Map more);
    /// Counts a touch by the player, not by a hand that shows how it is done.
    void OnTouched(const GameplayTileData& tile);
    void SendCompleteSubLevelAnalytics(size_t board, size_t boardsCount);
    /// Reports the very first three tiles that this player brings together, and no others.
    void OnMatch();

private:
    void SendBIPlayLevelAnalytics(EventCategory category, const GameplayLevel* level, Value::Map more) const;
    void SendMilestones(bool isWon) const;
    int Duration() const;

    const ServiceResolver& _services;
    int _number = 0, _tapCounter = 0;
    GameType _gameType{};
    std::string _playCountKey;
    int64_t _gameId = 0;
    double _levelStartTime = 0;
};

}  // namespace vantrel
