#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/inventory/item_feature.h"

namespace vantrel {

class UserStateFeature;

/// Gives and takes whatever the player can own. It asks every `ItemFeature` that there is, and saves once
/// after each change.
class InventoryService : public BaseService {
public:
    /// Gives the player a reward. All of it reaches the disk in one write.
    void Deposit(const Items& items);
    bool CanWithdraw(const Items& items) const;
    /// The size of each amount counts, whatever its sign. Only things with a stock can be paid with.
    void Withdraw(const Items& items);

    /// None, with an error in the log, for a kind that nobody owns.
    ItemFeature* GetItemFeature(ItemType type) const;
    int64_t GetAmount(ItemType type) const;
    /// Calls back after each change of the amount. Nobody calls for a kind that nobody owns.
    Subscription Subscribe(ItemType type, std::function<void(ItemFeature&)> callback);

private:
    std::vector<ItemFeature*> Kinds() const;
    ItemFeature* Find(ItemType type) const;
    UserStateFeature& User() const;
};

}  // namespace vantrel
