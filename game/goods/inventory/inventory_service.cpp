#include "game/goods/inventory/inventory_service.h"

#include <algorithm>

#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void InventoryService::Add(std::shared_ptr<ItemFeature> feature) {
    // The rows of the kinds lie in their order.
    const auto place = std::ranges::upper_bound(_itemFeatures, &feature->Kind(), std::less(),
                                                [](const auto& other) { return &other->Kind(); });
    _itemFeatures.insert(place, std::move(feature));
}

void InventoryService::Deposit(const Items& items) {
    User().SaveTogether([&] {
        for (const auto& feature : _itemFeatures) feature->Deposit(items);
    });
}

bool InventoryService::CanWithdraw(const Items& items) const {
    return std::all_of(_itemFeatures.begin(), _itemFeatures.end(),
                       [&](const auto& feature) { return feature->CanWithdraw(items); });
}

void InventoryService::Withdraw(const Items& items) {
    Items price;
    for (const ItemKind& kind : ItemKinds()) {
        if (!kind.stock) continue;
        for (const Currency& entry : items.*kind.list)
            (price.*kind.list).push_back({-std::abs(entry._amount)});
    }
    Deposit(price);
}

UserStateFeature& InventoryService::User() const {
    return *GetService<FeatureResolver>()->Resolve<UserStateFeature>();
}

ItemFeature* InventoryService::Find(ItemType type) const {
    const auto found = std::find_if(_itemFeatures.begin(), _itemFeatures.end(),
                                    [type](const auto& feature) { return feature->Kind().type == type; });
    return found == _itemFeatures.end() ? nullptr : found->get();
}

ItemFeature* InventoryService::GetItemFeature(ItemType type) const {
    ItemFeature* feature = Find(type);
    if (!feature) Debugger::LogError("InventoryService.GetItemData is not present", EnumName(type));
    return feature;
}

int64_t InventoryService::GetAmount(ItemType type) const {
    const ItemFeature* feature = GetItemFeature(type);
    return feature ? feature->GetAmount() : 0;
}

Subscription InventoryService::Subscribe(ItemType type, std::function<void(ItemFeature&)> callback) {
    ItemFeature* feature = Find(type);
    return feature ? feature->OnItemUpdate.Add(std::move(callback)) : Subscription();
}

}  // namespace vantrel
