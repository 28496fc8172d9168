#pragma once

#include <deque>
#include <functional>

#include "game/goods/inventory/item_feature.h"
#include "game/goods/milestones/lobby_guest.h"
#include "game/goods/rewards/chest_skin.h"

namespace vantrel {

/// Opens chests, one after the other, in a popup where the player takes what is in them. Until then each
/// waits in the player's record, so that none is lost with a game that is quit.
class ChestItemFeature : public ItemFeature, public ILobbyGuest {
public:
    ChestItemFeature() : ItemFeature(ItemType::Chest) {}

    // For whoever is about to give a chest. Both count for the next one only.

    /// It may be doubled by watching an advertisement. Calls back when that was done.
    void ActivateDoubleRewardForTheNextChest(std::function<void()> onDoubleRewardUsed);
    /// Calls back when the player has got what was in it.
    void SetChestRewardDeposited(std::function<void()> onRewardDeposited);

    void Deposit(const Items& items) override;
    bool CanWithdraw(const Items& items) const override { return items._chests.empty(); }

    /// Opens the first chest that waits, unless one is open.
    void ShowNextChest();
    void CheckAndShowPopup() override { ShowNextChest(); }
    LobbyTurn Turn() const override { return LobbyTurn::Chests; }

    // For the popup, about the chest that is open:
    Items Contents() const;
    ChestSkin Skin() const;
    bool IsDoubledByPass() const;
    bool CanDouble() const;
    void Double();
    void Claim();

private:
    /// What else the record says of a chest that waits; who gave it is known to this run of the game only.
    struct Terms {
        std::function<void()> onDoubleRewardUsed, onRewardDeposited;
    };

    std::vector<PendingGrant*> Waiting() const;

    Terms _nextTerms;
    bool _canNextDouble = false;
    std::deque<Terms> _terms;  ///< one for each chest that waits
};

}  // namespace vantrel
