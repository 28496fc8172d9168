#include "game/goods/chest/chest_item_feature.h"

#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/popups/popup_service.h"
#include "game/goods/chest/chest_popup.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/ground/states/state_ids.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char ChestGrant[] = "chest";

}  // namespace

void ChestItemFeature::SetGiverOfTheNextChest(const IChestGiver& giver, Value details) {
    _next.giver = giver.GiverName();
    _next.details = std::move(details);
}

std::vector<PendingGrant*> ChestItemFeature::Waiting() const {
    std::vector<PendingGrant*> chests;
    for (PendingGrant& grant : GetFeature<UserStateFeature>()->UserStateData()->pendingGrants) {
        if (grant.id == ChestGrant) chests.push_back(&grant);
    }
    return chests;
}

/// The feature that has given the chest, if it wants to hear of it.
IChestGiver* ChestItemFeature::GiverOf(const PendingGrant& chest) const {
    for (IChestGiver* giver : Features()->All<IChestGiver>()) {
        if (giver->GiverName() == chest.giver) return giver;
    }
    return nullptr;
}

/// The pass doubles what is in each chest, and allows to double it once more.
void ChestItemFeature::Deposit(const Items& items) {
    if (items._chests.empty()) return;
    const bool isPremium = GetFeature<PremiumFeature>()->WasPurchased();
    for (const ChestItem& chest : items._chests) {
        PendingGrant grant = std::exchange(_next, {});
        grant.id = ChestGrant;
        grant.items = chest._items * (isPremium ? 2 : 1);
        grant.skin = chest._skin;
        grant.isDoubledByPass = isPremium;
        grant.canDouble |= isPremium;
        GetFeature<UserStateFeature>()->UserStateData()->pendingGrants.push_back(std::move(grant));
        OnItemUpdate.Raise(*this);
    }
    OnDepositComplete.Raise();
    ShowNextChestAfterFlight();
}

void ChestItemFeature::ShowNextChestAfterFlight() {
    for (const auto& root : GetService<ControllerFactory>()->GetScene().Roots()) {
        auto* air = root->Get<CurrencyAnimationEffectView>();
        if (!air || !air->IsFlying()) continue;
        _flight = air->OnLanded.Add([this] { ShowNextChest(); });
        return;
    }
    ShowNextChest();
}

void ChestItemFeature::WhenAllAreOpened(std::function<void()> next) {
    _onAllOpened.push_back(std::move(next));
    if (_isLeaving) return;
    Waiting().empty() ? ShowNextChest() : ShowNextChestAfterFlight();
}

void ChestItemFeature::ShowNextChest() {
    _isLeaving = false;
    if (Waiting().empty()) {
        for (const auto& next : std::exchange(_onAllOpened, {})) next();
        return;
    }
    GetService<PopupService>()->ShowNew<ChestPopupController>(
        PopupDisplayMode::OnTopShowPrevious,
        {.AllowedStates = {StateId::Lobby, StateId::Gameplay},  // not while the game still starts
         .AllowedClosingByHotkey = false,
         .CloseOnBlockerClick = false});
}

const ChestItemConfig* ChestItemFeature::ChestConfig() const {
    return Configs()->GetConfig<ChestItemConfig>();
}

Items ChestItemFeature::Contents() const {
    const auto chests = Waiting();
    return chests.empty() ? Items() : chests.front()->items;
}

ChestSkinData ChestItemFeature::Skin() const {
    const auto chests = Waiting();
    return chests.empty() ? ChestSkinData() : ChestSkinOf(chests.front()->skin);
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
        chest.isDoubledByAd = true;
        if (IChestGiver* giver = GiverOf(chest)) giver->OnChestDoubled(chest.details);
    });
}

void ChestItemFeature::Claim() {
    const auto chests = Waiting();
    if (chests.empty()) return;
    _isLeaving = true;
    const PendingGrant chest = *chests.front();
    // There may be chests in it, which wait from now on.
    GetService<InventoryService>()->Deposit(*GetFeature<UserStateFeature>()->TakePendingGrant(ChestGrant));
    if (IChestGiver* giver = GiverOf(chest))
        giver->OnChestReceived({1, chest.skin, chest.items}, chest.details, chest.isDoubledByAd);
}

}  // namespace vantrel
