#pragma once

#include <functional>
#include <memory>

#include "engine/base/event.h"
#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/occasions/feature_unlock.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/game_mode.h"
#include "game/people/run/run_rules.h"
#include "game/people/run/samurai_blitz_records.h"
#include "game/player/content/content_cycle.h"

namespace vantrel {

class PopupControllerCore;

struct SamuraiBlitzFeatureConfig : BaseFeatureConfig {
    int _levelsAmount = 8;    ///< no divisor of a cycle's days, so that all of them have their turn
    std::string _background;  ///< the look behind the run
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzFeatureConfig, (BaseFeatureConfig), (_levelsAmount, _background))

/// The dragonfly race, which the record and the server call `SamuraiBlitz`: one level for everybody in each
/// of the server's cycles, and whoever clears it fastest has the best place.
///
/// One try is free, also if it is lost; others cost coins or an advertisement. When the cycle is over, the
/// player's place brings a prize.
class SamuraiBlitzFeature : public BaseFeature,
                            public IGameMode,
                            public ILobbyPopupSource,
                            public IFeatureUnlock,
                            public ITesterCommands {
public:
    /// Raised when a cycle has ended or begun, and when there is news of the board.
    Event<> OnStateUpdated;
    /// Raised in each frame while a run is on.
    Event<> OnTimerUpdate;

    bool IsActive() const;
    int64_t TimeLeft() const;
    /// The time of the run that is on or of the last one, in milliseconds.
    int RunTime() const { return static_cast<int>(_runSeconds * 1000 + 0.5); }

    /// Whether the player has a time in this cycle.
    bool IsLevelCompleted() const;
    /// The player's best time, in milliseconds.
    int BestTime() const { return Data().playerTime; }
    int AvailableFreeTries() const;
    /// The price of the next try in coins; 0 while a free try is left, and between two races.
    int64_t ReattemptPrice() const;
    /// Whether the next try would not be free and could not count: the last race's prize waits for a newer
    /// game, and until that has taken it the server has no other board for the player.
    bool IsHeldUp() const;
    /// Goes to the level, or begins it anew. False when the coins do not suffice, or the try would not count.
    /// It is paid once the level stands.
    bool PlaySamuraiBlitz();
    /// Whether watching an advertisement also pays a try, a few times in a cycle.
    bool IsPlayOnWatchAdAvailable() const;
    void PlaySamuraiBlitzAfterAd(std::function<void()> onPlay);

    void ShowPlayPopup();
    /// Shows the board when the player has come home after a run. Once in a run of the game, it also tells of
    /// a free try.
    void CheckAndShowPopup() override;
    LobbyTurn Turn() const override { return LobbyTurn::DragonflyRace; }
    bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const override;
    std::string UnlockIcon() const override { return "icon_dragonfly"; }

    // The level that is being played:
    void LoadLevel(LevelLoaded onLoaded) override;
    void OnStarted() override;
    void OnPlayBegan() override;
    void OnPlayEnded() override { _frames.End(); }
    std::string LevelName() const override { return std::to_string(CycleEnd()); }
    int Seconds() const override { return 0; }
    std::string Background() const override { return _config._background; }
    std::function<void()> OnWon() override;
    void OnStopped(size_t board, StoppedBy by) override;

    std::vector<TesterCommand> Commands() override;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    /// The race's settings. None while it is not for this player.
    const SamuraiBlitzGameContent* Content() const;
    int64_t CycleEnd() const;
    /// Whether the race is still on whose level is run, so that its time can count.
    bool IsRunInTime() const;
    /// Whether an advertisement was watched for a run that has yet to begin, perhaps in an earlier run of the
    /// game.
    bool IsPaidByAd() const;
    int LevelOf(int64_t cycleEnd) const;
    SamuraiBlitzData& Data() const;
    void FollowCycle();
    bool IsTimeKnown() const;
    void OnLeaderboardUpdated();
    void OnOutOfReach();
    void GoToGameplay();
    void EmitEgsAnalytics(bool isWon) const;
    void Show(std::shared_ptr<PopupControllerCore> popup, StateId state, bool mustChoose, Done onShown = {});

    SamuraiBlitzFeatureConfig _config;
    double _runSeconds = 0;
    Subscription _frames;                 ///< while a run is on
    int64_t _runCycle = 0;                ///< the end of the one whose level is run
    int64_t _runBeganAt = 0;              ///< as a date
    bool _samuraiBlitzCompleted = false;  ///< whether the player has yet to see the board after a run
    bool _freePopupShowed = false;        ///< whether the free try was offered in this run of the game
    int _debugLevelNumber = 0;            ///< 0 while the cycle decides
    ContentCycle _cycle;
    std::shared_ptr<Timer> _nextTry;           ///< to send a time that has not arrived
    float _backoff = ContentCycle::FirstWait;  ///< until one has arrived
};

}  // namespace vantrel
