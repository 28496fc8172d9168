#include "game/goods/inventory/inventory_service.h"

#include <algorithm>

#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void InventoryService::Deposit(const Items& items) {
    User().SaveTogether([&] {
        for (BaseItemFeature* kind : Kinds()) kind->Deposit(items);
    });
}

void InventoryService::DepositPendingGrants(const std::string& id) {
    while (const auto grant = User().TakePendingGrant(id)) Deposit(*grant);
}

bool InventoryService::CanWithdraw(const Items& items) const {
    const auto kinds = Kinds();
    return std::ranges::all_of(kinds, [&](const BaseItemFeature* kind) { return kind->CanWithdraw(items); });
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

std::vector<BaseItemFeature*> InventoryService::Kinds() const {
    auto kinds = GetService<FeatureResolver>()->All<BaseItemFeature>();
    // Their rows lie in the order in which a deposit reaches them.
    std::ranges::sort(kinds, std::less(), [](const BaseItemFeature* feature) { return &feature->Kind(); });
    return kinds;
}

BaseItemFeature* InventoryService::Find(ItemType type) const {
    const auto kinds = Kinds();
    const auto found = std::ranges::find_if(
        kinds, [type](const BaseItemFeature* kind) { return kind->Kind().type == type; });
    return found == kinds.end() ? nullptr : *found;
}

BaseItemFeature* InventoryService::GetItemFeature(ItemType type) const {
    BaseItemFeature* feature = Find(type);
    if (!feature) Debugger::LogError("InventoryService.GetItemData is not present", EnumName(type));
    return feature;
}

int64_t InventoryService::GetAmount(ItemType type) const {
    const BaseItemFeature* feature = GetItemFeature(type);
    return feature ? feature->GetAmount() : 0;
}

Subscription InventoryService::Subscribe(ItemType type, std::function<void(BaseItemFeature&)> callback) {
    BaseItemFeature* feature = Find(type);
    return feature ? feature->OnItemUpdate.Add(std::move(callback)) : Subscription();
}

}  // namespace vantrel
