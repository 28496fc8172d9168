#pragma once

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/items/items.h"

namespace vantrel {

class SceneObject;

/// What players are told of a power-up, and the package in which some are sold together.
struct PowerUpUnlockData {
    ItemType PowerUpType{};
    std::string Title, PopupText, TooltipText;  ///< keys of the texts; the last one points at its button
    Items BuyPowerupPackage, BuyPrice;  ///< of several at once; the server says what a single one costs
};
BOOST_DESCRIBE_STRUCT(PowerUpUnlockData, (),
                      (PowerUpType, Title, PopupText, TooltipText, BuyPowerupPackage, BuyPrice))

struct PowerUpsConfig : BaseFeatureConfig {
    std::vector<PowerUpUnlockData> _powerUpUnlockDatas;
};
BOOST_DESCRIBE_STRUCT(PowerUpsConfig, (BaseFeatureConfig), (_powerUpUnlockDatas))

/// Remembers which power-ups the player has been shown, introduces new ones, and sells more of them.
class PowerUpsFeature : public BaseFeature, public ITesterCommands {
public:
    /// The texts of a power-up. None when nothing is said of it.
    const PowerUpUnlockData* GetDataForPowerUp(ItemType kind) const;

    /// Whether the player has used it. Whoever tries a level from the editor has all of them.
    bool IsPowerUpUnlocked(ItemType kind) const;
    void SetPowerUpUnlocked(ItemType kind);
    void ShowUnlockPowerUpPopup(ItemType kind, std::function<void()> onClose);

    void ShowBuyPowerUpPopup(ItemType kind);
    /// Sells the package for its price, in one save. False when there are too few coins.
    bool BuyPackage(const PowerUpUnlockData& offer);
    /// Offers coins to a player who has too few for this power-up, and has touched that button.
    void OfferCoins(ItemType kind, SceneObject& button);
    void SendPurchaseAnalytics(ItemType kind, const Items& price, const Items& package) const;

    std::vector<TesterCommand> Commands() override;
};

}  // namespace vantrel
