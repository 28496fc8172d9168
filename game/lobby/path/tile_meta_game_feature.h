#pragma once

#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_state.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/debug/tester_commands.h"
#include "game/lobby/path/tile_meta_game_config.h"

namespace vantrel {

/// The path through the garden: each level that is reached lays some stones, and each stretch of it ends with
/// a present, which waits in the record from the win on that has earned it. Whoever comes home after a
/// lantern was lit, at its end or on the way, sees the path.
class TileMetaGameFeature : public BaseFeature, public ILobbyPopupSource, public ITesterCommands {
public:
    const TileMetaGameConfig& Config() const;

    LobbyTurn Turn() const override { return LobbyTurn::TileMetaGame; }
    void CheckAndShowPopup() override;
    /// Shows the path as it was when the player reached that level.
    void ShowPopup(int level);

    /// The reward of a stretch that is complete; it is paid once, whenever it is asked for.
    Items WaitingReward() const;
    void DepositReward();
    void DoubleReward();

    std::vector<TesterCommand> Commands() override;

protected:
    void Initialize() override;

private:
    void OnLevelReached(int level);
    void ShowRewardPopup(PopupDisplayMode mode);
};

}  // namespace vantrel
