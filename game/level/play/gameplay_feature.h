#pragma once

#include <map>
#include <memory>
#include <optional>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/goods/mailbox/play_clock.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/items/items.h"
#include "game/level/deal/tiles_generator.h"
#include "game/level/play/game_rules.h"
#include "game/level/play/gameplay_analytics_controller.h"
#include "game/level/play/left_board.h"
#include "game/level/play/level_play.h"
#include "game/level/play/special_tiles.h"

namespace vantrel {

class GameplayController;
class IGameMode;
class IProgressManager;
class PopupControllerCore;
enum class PopupDisplayMode;
struct PopupOptions;

/// Which life a new try takes: one of those that are left, unless they are endless; the one that the lost try
/// has taken; or none, since the player was told so.
enum class LifeForTry { AsUsual, Kept, None };

/// What a won level hands over to whoever pays it out.
struct LevelCompletePopupData {
    int Level = 0;
    Items Reward;
    bool HasTilesLeft = false;  ///< a rush for coins has ended before the board was cleared
};

/// One play of a level, from the wish for it to its end: it makes the level ready, takes a life and gives it
/// back for a win. What happens on the screen is the `GameplayController`'s.
class GameplayFeature : public BaseFeature, public IPlayClock, public ITesterCommands {
public:
    GameplayFeature();
    ~GameplayFeature() override;

    /// Raised when the tiles lie, and the player may begin.
    Event<> OnLevelStarted;
    /// Raised when the level is won, and the next one is current.
    Event<const LevelCompletePopupData&> OnLevelWon;
    /// Raised when the last tiles have burst as well: the player may hear of the win.
    Event<const LevelCompletePopupData&> OnWinSeen;
    /// Raised where events take part: one may turn plain tiles of the level into its own now.
    Event<GameplayLevel&> OnLevelBuilt;
    /// Raised where events take part, before the icons are dealt: whoever tunes the level does it now.
    Event<GameplayLevel&> OnLevelPrepared;
    /// Raised on the main road, with true for a win, which is saved together with all that is put into the
    /// record now. A level that is left or begun anew was lost. A coin rush can only be won.
    Event<bool> OnLevelEnded;
    /// The same just before the end is reported, for what the report counts as well.
    Event<bool> OnLevelEnding;
    /// Raised when the beginning of a level, or the end of one, is about to be reported: whoever knows more
    /// about it adds that.
    Event<Value::Map&> OnSendPlayEvent, OnSendEgsEvent;
    /// Raised on the main road when tiles leave the rack together, with one of them.
    Event<const GameplayTileData&> OnTilesMatched;
    /// Raised with the board that is played now, counted from 0.
    Event<size_t> OnBoardChanged;
    /// Raised when a play has been stopped that may go on for a price. It is lost only when the player takes
    /// none of the ways on: see `OnLevelEnded`.
    Event<> OnPlayStopped;
    Event<> OnOutOfLives;
    /// Raised when the player wants out of a play that has no menu. Whoever listens asks first.
    Event<> OnLeaveClick;

    /// Loads what all levels need; a step of the sign-in.
    void FetchData(Done onComplete);

    /// Leads from the lobby into the current level. Without a life, the player hears of that instead.
    void GoToGameplay(GameType gameType = GameType::Default);
    /// Plays the current level on the screen that is open: the same one again, or the next one after a win.
    void PlayCurrentLevel(LifeForTry life = LifeForTry::AsUsual);
    void LoadCurrentLevel();
    /// Whether the level that was asked for last never began, since its tiles or its screen are missing.
    bool HasFailedToOpen() const { return _isOpening; }
    /// Shows a popup in its turn, and closes it when the next play begins, even if it still waits: what it
    /// offers or explains has gone by then.
    void ShowUntilNextPlay(std::shared_ptr<PopupControllerCore> popup, PopupDisplayMode mode,
                           PopupOptions options);
    /// Saves the win at once, and gives back what comes when the last tiles have burst.
    std::function<void()> CompleteCurrentLevel();
    /// Under this name a won level's reward waits in the record until the player has seen it.
    static constexpr char CompletedLevelRewardKey[] = "completed_level_reward";
    /// `found` is what was found on the board, and comes on top of the level's reward.
    std::function<void()> WinLevel(const Items& found = {});
    /// Asks how it goes on after something has stopped the play on this board, counted from 0.
    void StopPlay(size_t board, StoppedBy by);
    /// Reports the end of a level. On the main road that happens by itself.
    void SendGameOverAnalytics(bool isWon) { SendGameOverAnalytics(isWon, BombExploded()); }
    void Leave();
    /// Ends the play as leaving does, but leads nowhere.
    void Abandon();
    /// Changes the player's lives: by -1 when a level begins, and by +1 when it is won. Nothing happens where
    /// a level costs no life, or when it has begun while lives cost nothing.
    void HandlePlayerLives(int change);
    /// Whether this play has taken a life, which can be given back. What was free when the player asked for
    /// it stays so.
    bool HasTakenLife() const { return _played.CostsALife && !_startedWithInfiniteLives; }

    /// Goes on after a loss: three tiles leave the rack. The next time may cost more; `LevelFeature` knows.
    void ContinuePlayOnPrice();
    /// Goes on in the same way for watching an advertisement; after a bomb, the last move is taken back
    /// instead.
    void ContinuePlayOnWatchAd();

    bool IsForTesters() const;
    /// Counts the board as cleared, for testers.
    void TrySkipSubLevel();
    std::vector<TesterCommand> Commands() override;

    /// Makes the families of special tiles for a play that begins. None when nobody has set it.
    std::function<SpecialTilesList(const PlayedBoard&)> MakeSpecialTiles;

    /// Chooses the icon that the next level has to show, for the event that collects one.
    std::function<std::optional<TileTypeImagePair>()> ChooseCollectorTile;

    /// What is played, and what follows from it.
    const GameRules& Played() const { return _played; }
    bool IsAgainstTheClock() const override { return Played().Clock != PlayClock::None; }
    LevelPlay& Play() { return _play; }
    const LevelPlay& Play() const { return _play; }
    /// Whether a bomb has stopped the play: then going on means to put it out.
    bool BombExploded() const { return _play.WasStoppedBy(StoppedBy::Bomb); }

    /// Sets who brings the levels of a game type.
    void SetMode(GameType gameType, IGameMode* mode) { _modes[gameType] = mode; }
    /// The mode of the current play.
    IGameMode& Mode() const { return ModeOf(_played.GameType); }

    GameplayAnalyticsController& Analytics() { return *_gameplayAnalyticsController; }
    void SetController(GameplayController* controller) { _gameplayController = controller; }
    GameplayController* Controller() const { return _gameplayController; }
    GameplayLevel* GameplayLevelData() { return _gameplayLevelData ? &*_gameplayLevelData : nullptr; }
    /// The deal that gave the current boards their icons.
    const Deal& CurrentDeal() const { return _deal; }
    /// The board that was left in the middle. None when the level begins with its first tile.
    const TapIntoItChallengeLevelState* LeftBoard() const;
    const GameplayTileIconsConfig& Icons() const { return _icons; }
    /// The icons of a game type. The timed run has some of its own, which are told apart at a glance.
    const GameplayTileIconsConfig& GetIconsConfigForGameType(GameType gameType) const {
        return gameType == GameType::SamuraiBlitz ? _samuraiBlitzIcons : _icons;
    }
    GameType CurrentGameType() const { return _played.GameType; }
    int CurrentLevel() const;
    /// The number of the board that is played, counted from 1.
    int SubLevelId() const;
    bool UsedPowerups = false;  ///< since the level was entered
    // In this play:
    bool IsIntroSkipped = false;  ///< a tap has cut short what comes before the first touch
    bool HasNewMechanic = false;  ///< a kind of tiles was explained
    /// How often the player has gone on for an advertisement since the play began.
    int LevelContinueUsed() const { return _levelContinueUsed; }
    /// Whether a quest for water tiles is on: then some tiles of the level that is being prepared carry it.
    bool IsWaterEnabled = false;
    // Found in this play:
    int CollectedWaterTiles = 0, CollectedClovers = 0, CollectedYinYangTiles = 0;
    /// The time between two tiles that turn over by themselves, in seconds.
    float FlipDelay = 0.05f;

protected:
    void Initialize() override;

private:
    IGameMode& ModeOf(GameType gameType) const;
    GameRules RulesOfLevel() const;
    void PrepareLevel(const LevelData* data);
    void DealLevel(const LevelData& data);
    Deal MakeDeal(const LevelData& data) const;
    int IconsCount() const;
    void SeeWhatLivesCost();
    void StartLevel();
    void TakeLife();
    void FailToLoad();
    void EndAsLost(bool isReported);
    IProgressManager* Publisher() const;
    void TellEnd(bool isWon, bool isReported = true);
    void SendGameOverAnalytics(bool isWon, bool isBomb);
    Value::Map MoreOfPlay() const;

    GameplayController* _gameplayController = nullptr;
    std::optional<GameplayAnalyticsController> _gameplayAnalyticsController;
    GameplayTileIconsConfig _icons, _samuraiBlitzIcons;
    std::optional<GameplayLevel> _gameplayLevelData;
    Deal _deal;
    GameType _wanted = GameType::Default;  ///< by whoever has opened the screen
    GameRules _played = RulesOf(GameType::Default);
    LevelPlay _play;
    std::unique_ptr<IGameMode> _mainRoad;
    std::map<GameType, IGameMode*> _modes;
    Subscription _arrival;
    bool _isOpening = false;  ///< from the wish for a level until it begins
    bool _startedWithInfiniteLives = false;
    bool _isLifeKept = false;  ///< from the play before, until this one begins
    int _levelContinueUsed = 0;
    std::vector<std::weak_ptr<PopupControllerCore>> _popupsOfPlay;
};

}  // namespace vantrel
