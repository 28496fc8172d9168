#pragma once

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/game_mode.h"
#include "game/pastimes/zen/zen_zone_records.h"
#include "game/player/content/content_cycle.h"

namespace vantrel {

struct ZenZoneConfig : BaseFeatureConfig {
    // For when the server says nothing of them:
    int UnlockLevel = 15;
    Items Reward, ShareReward, AnnounceReward;

    std::vector<std::string> LevelAssets;  ///< one for each cycle, in turn
    std::string _shareLink = "vantrel://";
};
BOOST_DESCRIBE_STRUCT(ZenZoneConfig, (BaseFeatureConfig),
                      (UnlockLevel, Reward, ShareReward, AnnounceReward, LevelAssets, _shareLink))

enum class ZenZoneState { Active = 0, New = 1, Completed = 2 };

/// The zen zone: one large, calm board for each cycle. A try costs a life, as on the main road; the first win
/// is rewarded, and so is telling others of it.
class ZenZoneFeature : public BaseFeature,
                       public IGameMode,
                       public IPastime,
                       public ILobbyPopupSource,
                       public ITesterCommands {
public:
    bool IsAvailable() const;
    Items Reward() const;
    Items AnnounceReward() const;
    /// The board that is on.
    std::string GetCurrentLevelName() const;
    /// What it brings to tell others of a board that was won: nothing the second time.
    Items ShareReward(const std::string& board) const;
    ZenZoneState GetState() const;

    void CheckEventSchedule() override;
    void CheckAndShowPopups();
    void CheckAndShowPopup() override { CheckAndShowPopups(); }
    LobbyTurn Turn() const override { return LobbyTurn::ZenZone; }
    PastimeSign Sign() const override;
    /// Leads to the board, or to the news of it once it is done.
    void OnLobbyIconClick() override;

    void ShowInfoPopup(std::function<void()> onClosed);
    std::vector<TesterCommand> Commands() override;

    // What the popups pay, each once in a cycle:
    void ClaimAnnounceReward();
    void DepositWinReward();
    void Share(const std::string& board, const Items& reward);

    // The level that is being played:
    void LoadLevel(LevelLoaded onLoaded) override;
    void OnStarted() override;
    void Introduce(std::function<void()> onRead) override;
    std::string Title() const override { return "Zen zone"; }
    std::function<void()> OnWon() override;
    void OnStopped(size_t board, StoppedBy by) override;
    void OnLost() override { TellEnd(false, {}); }

protected:
    void Initialize() override;

private:
    const ZenZoneGameContent* Content() const;
    ZenZoneData& Data() const;
    bool IsUnlocked() const;
    void RestartEvent();
    /// Whether the board that is played is still the cycle's.
    bool IsOfThisCycle() const { return _playedLevel == GetCurrentLevelName(); }
    bool IsShared(const std::string& board) const;
    void ShowSharePopup(StateId state, const std::string& board, std::function<void()> onClosed);
    void TellEnd(bool isWon, const Items& reward) const;

    ZenZoneConfig _config;
    ContentCycle _cycle;
    std::string _playedLevel;
    int64_t _startTime = 0;
};

}  // namespace vantrel
