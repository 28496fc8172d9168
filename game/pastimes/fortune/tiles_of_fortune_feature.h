#pragma once

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_state.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/occasions/feature_unlock.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/clock/time_range.h"
#include "game/ground/debug/tester_commands.h"
#include "game/pastimes/fortune/tiles_of_fortune_game.h"
#include "game/pastimes/fortune/tiles_of_fortune_records.h"
#include "game/player/content/content_cycle.h"

namespace vantrel {

struct TilesOfFortuneConfig : BaseFeatureConfig, TimedEvent {
    std::vector<TilesOfFortuneTileSet> TileSets;
    // For when the server says nothing of the game, which is then open in the weekly windows only:
    int UnlockLevel = 25, CooldownMinutes = 360;
};
BOOST_DESCRIBE_STRUCT(TilesOfFortuneConfig, (BaseFeatureConfig, TimedEvent),
                      (TileSets, UnlockLevel, CooldownMinutes))

enum class TilesOfFortuneState { New = 0, Completed = 1 };

/// The tiles of fortune: a board of tiles to turn over, with a sure prize. No coins buy a game: each friend
/// who takes up an invitation brings one, except while the player rests from the last.
class TilesOfFortuneFeature : public BaseFeature,
                              public IPastime,
                              public ILobbyPopupSource,
                              public IFeatureUnlock,
                              public IKeepsTimes,
                              public ITesterCommands {
public:
    bool IsAvailable() const;
    const TilesOfFortuneData& Data() const;
    const std::vector<TilesOfFortuneTileSet>& TileSets() const { return _config.TileSets; }
    Items GetRewardForType(TilesOfFortuneRewardType type) const;

    /// What the player can do. It is `Completed` for as long as they rest.
    TilesOfFortuneState GetState() const;
    int64_t GetCooldownExpiresAtTime() const;

    void CheckEventSchedule() override;
    /// Announces the game once a week, unless the player has to wait for the next one. When a friend has
    /// brought a game, this opens instead, also once.
    void CheckAndShowAnnouncePopup();
    void CheckAndShowPopup() override { CheckAndShowAnnouncePopup(); }
    LobbyTurn Turn() const override { return LobbyTurn::TilesOfFortune; }
    bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const override;
    std::string UnlockIcon() const override { return "icon_fortune_tile"; }
    void ShowPopup(PopupDisplayMode mode = PopupDisplayMode::Regular);
    /// Notes that the player knows of the game, which is then not announced again this week.
    void SetSeen();
    void ShowInfoPopup();
    void CheckAndShowFirstTimeInfo();

    /// Brings a game with a new friend. One waits at most, and none comes while there are no games for this
    /// player.
    void HandleNewInvitee();
    std::vector<StoredTime> StoredTimes() override;
    std::vector<TesterCommand> Commands() override;
    /// Uses up the game that a friend has brought. The next friend may bring another one at once.
    void ClaimFreeGame();
    /// Ends a game that is won: its prize and the rest after it are one change of the record. The prize waits
    /// there until the player takes it, or comes into the lobby the next time.
    void SetCompleted(TilesOfFortuneRewardType type, const Items& prize);
    void ClaimPrize();

    PastimeSign Sign() const override;
    void OnLobbyIconClick() override { ShowPopup(); }

    void Dispose() override;

protected:
    void Initialize() override;

private:
    const TilesOfFortuneGameContent* Content() const;
    TilesOfFortuneData& Record();
    void RestartEvent();
    void Save();

    TilesOfFortuneConfig _config;
    ContentCycle _cycle;
    std::shared_ptr<Timer> _windowTimer;  ///< each week the tiles are announced anew, and rested
};

}  // namespace vantrel
