#include "game/goods/chest/chest_item_feature.h"

#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/goods/chest/chest_popup.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"
#include "game/ground/states/state_ids.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char ChestGrant[] = "chest";

}  // namespace

void ChestItemFeature::ActivateDoubleRewardForTheNextChest(std::function<void()> onDoubleRewardUsed) {
    _canNextDouble = true;
    _nextTerms.onDoubleRewardUsed = std::move(onDoubleRewardUsed);
}

void ChestItemFeature::SetChestRewardDeposited(std::function<void()> onRewardDeposited) {
    _nextTerms.onRewardDeposited = std::move(onRewardDeposited);
}

std::vector<PendingGrant*> ChestItemFeature::Waiting() const {
    std::vector<PendingGrant*> chests;
    for (PendingGrant& grant : GetFeature<UserStateFeature>()->UserStateData()->pendingGrants) {
        if (grant.id == ChestGrant) chests.push_back(&grant);
    }
    return chests;
}

/// The pass doubles what is in each chest, and allows to double it once more.
void ChestItemFeature::Deposit(const Items& items) {
    if (items._chests.empty()) return;
    const bool isPremium = GetFeature<PremiumFeature>()->WasPurchased();
    for (const ChestItem& chest : items._chests) {
        _terms.resize(Waiting().size());  // those of earlier runs have none
        _terms.push_back(std::exchange(_nextTerms, {}));
        GetFeature<UserStateFeature>()->UserStateData()->pendingGrants.push_back(
            {.id = ChestGrant,
             .items = chest._items * (isPremium ? 2 : 1),
             .skin = chest._skin,
             .isDoubledByPass = isPremium,
             .canDouble = std::exchange(_canNextDouble, false) || isPremium});
        OnItemUpdate.Raise(*this);
    }
    OnDepositComplete.Raise();
    ShowNextChest();
}

void ChestItemFeature::ShowNextChest() {
    if (Waiting().empty()) return;
    auto options = std::make_shared<PopupOptions>();
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    // Not while the game still starts.
    options->AllowOnState(StateId::Lobby);
    options->AllowOnState(StateId::Gameplay);
    auto popup = GetService<ControllerFactory>()->Create<ChestPopupController>();
    GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::OnTopShowPrevious, {}, options);
}

Items ChestItemFeature::Contents() const {
    const auto chests = Waiting();
    return chests.empty() ? Items() : chests.front()->items;
}

ChestSkin ChestItemFeature::Skin() const {
    const auto chests = Waiting();
    return chests.empty() ? ChestSkin() : ChestSkinOf(chests.front()->skin);
}

bool ChestItemFeature::IsDoubledByPass() const {
    const auto chests = Waiting();
    return !chests.empty() && chests.front()->isDoubledByPass;
}

bool ChestItemFeature::CanDouble() const {
    const auto chests = Waiting();
    return !chests.empty() && chests.front()->canDouble;
}

void ChestItemFeature::Double() {
    if (!CanDouble()) return;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        PendingGrant& chest = *Waiting().front();
        chest.items = chest.items * 2;
        chest.canDouble = false;
        if (!_terms.empty() && _terms.front().onDoubleRewardUsed) _terms.front().onDoubleRewardUsed();
    });
}

void ChestItemFeature::Claim() {
    auto* user = GetFeature<UserStateFeature>();
    if (const auto contents = user->TakePendingGrant(ChestGrant))
        GetService<InventoryService>()->Deposit(*contents);
    if (_terms.empty()) return;
    const Terms terms = std::move(_terms.front());
    _terms.pop_front();
    if (terms.onRewardDeposited) terms.onRewardDeposited();
}

}  // namespace vantrel
