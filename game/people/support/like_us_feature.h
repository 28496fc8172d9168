#pragma once

#include <string>

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/items/items.h"

namespace vantrel {

struct LikeUsFeatureConfig : BaseFeatureConfig {
    std::string PageUrl;
    Items LikeClickReward;
};
BOOST_DESCRIBE_STRUCT(LikeUsFeatureConfig, (BaseFeatureConfig), (PageUrl, LikeClickReward))

/// Leads the player to the game's page among their friends, with a present for the first visit.
class LikeUsFeature : public BaseFeature, public ILobbyPopupSource, public ITesterCommands {
public:
    /// Asks at each return to the lobby at one of the levels that the server names, until the player has been
    /// there.
    void CheckAndShowPopup() override;
    LobbyTurn Turn() const override { return LobbyTurn::LikeUs; }
    std::vector<TesterCommand> Commands() override;

private:
    void SetLiked(bool isLiked);
};

}  // namespace vantrel
