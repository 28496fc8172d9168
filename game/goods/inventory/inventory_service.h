#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/inventory/item_feature.h"

namespace vantrel {

class UserStateFeature;

/// All that the player owns. It asks the features of the single kinds, and saves once after each change.
class InventoryService : public BaseService {
public:
    /// In any order: deposits reach the features in that of their kinds.
    template <class TFeature>
    void AddFeature() {
        auto feature = std::make_shared<TFeature>();
        GetService<FeatureResolver>()->Inject<TFeature>(feature);
        Add(std::move(feature));
    }

    /// All of it reaches the disk in one write.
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
    void Add(std::shared_ptr<ItemFeature> feature);
    ItemFeature* Find(ItemType type) const;
    UserStateFeature& User() const;

    std::vector<std::shared_ptr<ItemFeature>> _itemFeatures;
};

}  // namespace vantrel
