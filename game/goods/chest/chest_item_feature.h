#pragma once

#include <functional>

#include "game/goods/chest/chest_giver.h"
#include "game/goods/inventory/base_item_feature.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/goods/rewards/chest_skins.h"
#include "game/player/user/user_state_data.h"

namespace vantrel {

/// Opens chests, one after the other, in a popup where the player takes what is in them. Until then each
/// waits in the player's record, so that none is lost with a game that is quit.
class ChestItemFeature : public BaseItemFeature, public ILobbyPopupSource, public IChestSkins {
public:
    ChestItemFeature() : BaseItemFeature(ItemType::Chest) {}

    // For whoever is about to give a chest. All of it counts for the next one only.

    /// Lets the next chest be doubled by watching an advertisement.
    void ActivateDoubleRewardForTheNextChest() { _next.canDouble = true; }
    /// Chooses who hears what becomes of the next chest, however long it waits.
    void SetGiverOfTheNextChest(const IChestGiver& giver, Value details);

    /// Opens the chests that wait, also those of an earlier run. Calls back when the last one has left the
    /// screen: at once without any.
    void WhenAllAreOpened(std::function<void()> next);

    void Deposit(const Items& items) override;
    bool CanWithdraw(const Items& items) const override { return items._chests.empty(); }

    /// Opens the first chest that waits, unless one is open.
    void ShowNextChest();
    void CheckAndShowPopup() override { ShowNextChest(); }
    LobbyTurn Turn() const override { return LobbyTurn::Chests; }
    const ChestItemConfig* ChestConfig() const override;

    // For the popup, about the chest that is open:
    Items Contents() const;
    ChestSkinData Skin() const;
    bool IsDoubledByPass() const;
    bool CanDouble() const;
    void Double();
    void Claim();

private:
    /// Opens the first chest once all that came with it has landed: it would cover what flies.
    void ShowNextChestAfterFlight();
    std::vector<PendingGrant*> Waiting() const;
    IChestGiver* GiverOf(const PendingGrant& chest) const;

    Subscription _flight;
    PendingGrant _next;
    std::vector<std::function<void()>> _onAllOpened;
    bool _isLeaving = false;  ///< the last one was taken, and its popup has yet to go
};

}  // namespace vantrel
