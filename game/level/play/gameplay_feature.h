#pragma once

#include <map>
#include <memory>
#include <optional>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/ground/items/items.h"
#include "game/level/deal/tiles_generator.h"
#include "game/level/play/gameplay_analytics.h"
#include "game/level/play/special_tiles.h"

namespace vantrel {

class GameplayController;
class ISideLevels;

/// What a won level hands over to whoever pays it out.
struct LevelCompletePopupData {
    int Level = 0;
    Items Reward;
};

/// One play of a level, from the wish for it to its end: it makes the level ready, takes a life and gives it
/// back for a win. What happens on the screen is the `GameplayController`'s.
class GameplayFeature : public BaseFeature {
public:
    /// The tiles lie, and the player may begin.
    Event<> OnLevelStarted;
    /// The level is won, and the next one is current.
    Event<const LevelCompletePopupData&> OnLevelWon;
    /// On the main road: an event may turn plain tiles of the level into its own now.
    Event<GameplayLevel&> OnLevelBuilt;
    /// On the main road, before the icons are dealt: whoever tunes the level does it now.
    Event<GameplayLevel&> OnLevelPrepared;
    /// On the main road: true for a win, which is saved together with all that is put into the record now. A
    /// level that is left or begun anew was lost.
    Event<bool> OnLevelEnded;
    /// The end of such a level is about to be reported: whoever knows more about it adds that.
    Event<Value::Map&> OnSendEgsEvent;
    /// On the main road: tiles leave the rack together. Gives one of them.
    Event<const GameplayTileData&> OnTilesMatched;
    /// Which one is played now, counted from 0.
    Event<size_t> OnBoardChanged;
    /// The rack is full. Whoever listens offers a way back, or ends the play.
    Event<> OnLevelLost;
    Event<> OnOutOfLives;

    /// Loads what all levels need; a step of the sign-in.
    void FetchData(Done onComplete);

    /// From the lobby into the current level. Without a life, the player hears of that instead, and it
    /// answers false.
    bool GoToGameplay(GameType gameType = GameType::Default);
    /// Once more, or the next one, on the open screen.
    void PlayCurrentLevel();
    void LoadCurrentLevel();
    void CompleteCurrentLevel();
    /// Leads on along the main road. What was found on the board comes on top of the level's reward.
    void WinLevel(const Items& found = {});
    /// On which board, counted from 0; either the time or the room in the rack has run out.
    void LoseCurrentLevel(size_t board, bool outOfTime);
    void Leave();

    /// Three tiles leave the rack, and play goes on. For coins, it costs more each time.
    void ContinuePlay();
    /// The same for watching an advertisement.
    void ContinuePlayOnWatchAd();

    /// The families of special tiles, for a screen that opens. None when nobody has set it.
    std::function<SpecialTilesList(const PlayedBoard&)> MakeSpecialTiles;

    /// For the event that collects an icon: which one the next level has to show.
    std::function<std::optional<TileTypeImagePair>()> ChooseCollectorTile;

    /// Who brings the levels of a game type that is not the main road.
    void SetSideLevels(GameType gameType, ISideLevels* levels) { _sideLevels[gameType] = levels; }
    /// None on the main road.
    ISideLevels* SideLevels() const;

    GameplayAnalytics& Analytics() { return *_analytics; }
    void SetController(GameplayController* controller) { _controller = controller; }
    GameplayController* Controller() const { return _controller; }
    GameplayLevel* Level() { return _level ? &*_level : nullptr; }
    const GameplayTileIconsConfig& Icons() const { return _icons; }
    GameType CurrentGameType() const { return _currentGameType; }
    int CurrentLevel() const;
    bool UsedPowerups = false;  ///< since the level was entered
    /// Since it began.
    int WatchedContinues() const { return _watchedContinues; }
    /// Somebody collects water: some tiles of the next levels carry it.
    bool IsWaterEnabled = false;
    int CollectedWaterTiles = 0;  ///< in this play

protected:
    void Initialize() override { _analytics.emplace(*Services()); }

private:
    GameType MainRoadGame() const;
    void StartLevel(const LevelData* data);
    void PrepareLevel(const LevelData& data);
    void HandlePlayerLives(int change);
    void EndLevel(bool isWon);

    GameplayController* _controller = nullptr;
    std::optional<GameplayAnalytics> _analytics;
    GameplayTileIconsConfig _icons;
    std::optional<GameplayLevel> _level;
    GameType _currentGameType = GameType::Default;
    std::map<GameType, ISideLevels*> _sideLevels;
    bool _startedWithInfiniteLives = false;
    int _watchedContinues = 0;
    bool _isOnMainRoad = false;  ///< a level of it is being played
};

}  // namespace vantrel
