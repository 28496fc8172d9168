#pragma once

#include "engine/base/event.h"
#include "engine/records/value.h"
#include "framework/core/feature_resolver.h"
#include "game/analytics/bi_analytics_events.h"
#include "game/analytics/marketing_analytics_service.h"

namespace vantrel {

struct GameplayTileData;
class Preferences;

/// Tells the server how levels are played. It listens, and has no part in the play.
class PlayReportsFeature : public BaseFeature {
public:
    explicit PlayReportsFeature(Preferences& preferences) : _preferences(preferences) {}

    /// What other reports want to know of the play that is on, or was the last; none under other keys.
    Value GetMember(std::string_view key) const;

    void Dispose() override { _subscriptions.clear(); }

protected:
    void Initialize() override;

private:
    void BoardStarted(size_t board);
    void LevelStarted();
    void TileTaken(const GameplayTileData& tile);
    void TripleMatched();
    void BoardPassed(size_t board) const;
    void LevelEnded(bool isWon);
    void ReportMilestone(int level) const;
    /// True once for each installation.
    bool IsFirst(const std::string& what) const;
    void Tell(BIAnalyticsEvent event, Value::Map properties = {}) const;
    void Tell(MarketingAnalyticsEvent event, std::map<std::string, std::string> parameters = {}) const;
    int SecondsPlayed() const;

    Preferences& _preferences;
    int64_t _gameId = 0;
    double _startTime = 0;
    int _level = 0, _taps = 0;
    size_t _board = 0;
    Subscriptions _subscriptions;
    Subscription _matches;
};

}  // namespace vantrel
