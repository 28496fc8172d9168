#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/base_service.h"
#include "game/goods/inventory/base_item_feature.h"

namespace vantrel {

class UserStateFeature;

/// Gives and takes whatever the player can own. It asks every `BaseItemFeature` that there is, and saves once
/// after each change.
class InventoryService : public BaseService {
public:
    /// Gives the player a reward. All of it reaches the disk in one write.
    void Deposit(const Items& items);
    /// Gives the player all rewards that wait under this id in their record.
    void DepositPendingGrants(const std::string& id);
    bool CanWithdraw(const Items& items) const;
    /// Takes items from the player. The size of each amount counts, whatever its sign. Only things with a
    /// stock can be paid with.
    void Withdraw(const Items& items);

    /// The feature that keeps a kind of item. None, with an error in the log, for a kind that nobody owns.
    BaseItemFeature* GetItemFeature(ItemType type) const;
    int64_t GetAmount(ItemType type) const;
    /// Calls back after each change of the amount; never for a kind that nobody owns.
    Subscription Subscribe(ItemType type, std::function<void(BaseItemFeature&)> callback);

private:
    std::vector<BaseItemFeature*> Kinds() const;
    BaseItemFeature* Find(ItemType type) const;
    UserStateFeature& User() const;
};

}  // namespace vantrel
