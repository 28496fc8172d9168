#include "game/lobby/garden/scene_feature.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/items/item_kinds.h"
#include "game/lobby/garden/scene_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char SceneReward[] = "scene_reward";

const UserScene* FindUserScene(const std::vector<UserScene>& scenes, int sceneId) {
    const auto found = std::ranges::find(scenes, sceneId, &UserScene::sceneId);
    return found == scenes.end() ? nullptr : &*found;
}

Items PriceOf(const SceneItemConfiguration& item) { return Some(ItemType::Clovers, item.price); }

}  // namespace

void SceneFeature::FetchDecorSceneData(Done onComplete) {
    const auto* configs = Configs()->GetConfig<SceneConfigurations>();
    if (!configs || configs->_sceneConfigs.empty())
        return Report(onComplete, Result::Failure("Failed to load scene configs"));
    for (const SceneConfig& scene : configs->_sceneConfigs) {
        if (!_scenes.emplace(scene.sceneId, scene).second) {
            Debugger::LogError("scene with ID already exists: ", "ID: " + std::to_string(scene.sceneId));
        }
    }
    auto* user = GetFeature<UserStateFeature>();
    if (user->UserStateData()->scenes.empty()) {
        user->SaveTogether([this, user] { user->UpgradeSceneTo(_scenes.begin()->first); });
    } else if (IsUserSceneCompleted(CurrentUserScene().sceneId)) {
        // A garden that was the last one may have got a successor since.
        user->SaveTogether([this] { CheckIfUserCompletedCurrentScene(); });
    }
    DepositSceneReward();
    Report(onComplete);
}

const SceneConfig* SceneFeature::Find(int sceneId) const {
    const auto found = _scenes.find(sceneId);
    return found == _scenes.end() ? nullptr : &found->second;
}

UserScene& SceneFeature::CurrentUserScene() const {
    return GetFeature<UserStateFeature>()->UserStateData()->scenes.back();
}

/// Where a garden was taken back, the player sees the one before it.
const SceneConfig& SceneFeature::CurrentScene() const {
    const auto& scenes = GetFeature<UserStateFeature>()->UserStateData()->scenes;
    const auto known = std::find_if(scenes.rbegin(), scenes.rend(),
                                    [this](const UserScene& scene) { return Find(scene.sceneId); });
    return known == scenes.rend() ? _scenes.begin()->second : *Find(known->sceneId);
}

int SceneFeature::ItemsToAchieve(const SceneConfig& scene) {
    return static_cast<int>(
        std::ranges::count_if(scene.itemConfigs, [](const auto& item) { return item.price > 0; }));
}

int SceneFeature::AchievedItems(const SceneConfig& scene) const {
    const UserScene* user =
        FindUserScene(GetFeature<UserStateFeature>()->UserStateData()->scenes, scene.sceneId);
    return static_cast<int>(std::ranges::count_if(scene.itemConfigs, [user](const auto& item) {
        return user && item.price > 0 && Contains(user->achievedItems, item.id);
    }));
}

bool SceneFeature::IsUserSceneCompleted(int sceneId) const {
    const SceneConfig* scene = Find(sceneId);
    const UserScene* user = FindUserScene(GetFeature<UserStateFeature>()->UserStateData()->scenes, sceneId);
    return scene && user && std::ranges::all_of(scene->itemConfigs, [&](const auto& item) {
               return item.price <= 0 || Contains(user->achievedItems, item.id);
           });
}

bool SceneFeature::IsSceneItemAvailable(int sceneId, int itemId) const {
    const SceneConfig* scene = Find(sceneId);
    const UserScene* user = FindUserScene(GetFeature<UserStateFeature>()->UserStateData()->scenes, sceneId);
    if (!scene || !user) return false;
    const auto& items = scene->itemConfigs;
    const bool isReplaced = std::ranges::any_of(items, [&](const auto& item) {
        return Contains(user->achievedItems, item.id) && Contains(item.removedItems, itemId);
    });
    if (isReplaced) return false;
    return Contains(user->achievedItems, itemId) ||
           std::ranges::any_of(items, [&](const auto& item) { return item.id == itemId && item.revealed; });
}

bool SceneFeature::CanBeBought(const SceneItemConfiguration& item) const {
    if (!Find(CurrentUserScene().sceneId)) return false;  // it was taken back, and may come again
    const std::vector<int>& achieved = CurrentUserScene().achievedItems;
    return item.price > 0 && !Contains(achieved, item.id) &&
           std::ranges::all_of(item.dependencies, [&](int id) { return Contains(achieved, id); });
}

bool SceneFeature::CanUpgrade() const {
    const auto& items = CurrentScene().itemConfigs;
    return std::ranges::any_of(items, [this](const auto& item) {
        return CanBeBought(item) && GetService<InventoryService>()->CanWithdraw(PriceOf(item));
    });
}

bool SceneFeature::ClaimSceneItem(const SceneItemConfiguration& item) {
    auto* inventory = GetService<InventoryService>();
    if (!CanBeBought(item) || !inventory->CanWithdraw(PriceOf(item))) return false;
    const int itemId = item.id, sceneId = CurrentUserScene().sceneId;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        inventory->Withdraw(PriceOf(item));
        Achieve(itemId);
    });
    TrackPurchase(sceneId, item);
    OnSceneItemClaimed.Raise(itemId);
    return true;
}

void SceneFeature::Achieve(int itemId) {
    const int sceneId = CurrentUserScene().sceneId;
    CurrentUserScene().achievedItems.push_back(itemId);
    if (!IsUserSceneCompleted(sceneId)) return;
    GetFeature<UserStateFeature>()->AddPendingGrant(SceneReward, GetSceneReward(sceneId));
    if (!Find(sceneId + 1))
        Debugger::LogError("a player reached max scene id: " + std::to_string(sceneId + 1) + "!");
    CheckIfUserCompletedCurrentScene();
}

void SceneFeature::CompleteScene() {
    if (IsCurrentSceneCompleted()) return;
    std::vector<int> missing;
    for (const SceneItemConfiguration& item : CurrentScene().itemConfigs) {
        if (item.price > 0 && !Contains(CurrentUserScene().achievedItems, item.id))
            missing.push_back(item.id);
    }
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        for (const int item : missing) Achieve(item);
    });
    for (const int item : missing) OnSceneItemClaimed.Raise(item);
}

void SceneFeature::ForceUpgradeSceneTo(int sceneId) {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] { user->UpgradeSceneTo(sceneId); });
    OnSceneChanged.Raise();
}

std::vector<TesterCommand> SceneFeature::Commands() {
    return {{"set_scene", "N: goes to that garden, with nothing in it yet",
             [this](const std::string& number) { ForceUpgradeSceneTo(NumberIn(number)); }}};
}

void SceneFeature::TrackPurchase(int sceneId, const SceneItemConfiguration& bought) const {
    TrackFlow(BIAnalyticsEvent::scene_element_added, CurrencyFlowType::Out, PriceOf(bought),
              {{"scene_id", Value(sceneId)}, {"item_id", Value(bought.id)}});
}

void SceneFeature::CheckIfUserCompletedCurrentScene() {
    const int sceneId = CurrentUserScene().sceneId;
    if (IsUserSceneCompleted(sceneId) && Find(sceneId + 1))
        GetFeature<UserStateFeature>()->UpgradeSceneTo(sceneId + 1);
}

Items SceneFeature::GetSceneReward(int sceneId) const {
    return RewardOf(sceneId) * (GetFeature<PremiumFeature>()->WasPurchased() ? 2 : 1);
}

/// The first reward that the server names counts more than the garden's own.
Items SceneFeature::RewardOf(int sceneId) const {
    if (const auto* overrides = GetFeature<GameContentFeature>()->Settings(&SceneSettings::sceneOverrides)) {
        for (const SceneOverride& other : overrides->scenes) {
            if (other.sceneId == sceneId && other.reward) return FromGameContentItems(*other.reward);
        }
    }
    const SceneConfig* scene = Find(sceneId);
    return scene ? scene->reward : Items();
}

Items SceneFeature::WaitingSceneReward() const {
    const auto& grants = GetFeature<UserStateFeature>()->UserStateData()->pendingGrants;
    const auto reward = std::ranges::find(grants, SceneReward, &PendingGrant::id);
    return reward == grants.end() ? Items() : reward->items;
}

void SceneFeature::DoubleSceneReward() {
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([user] { user->DoublePendingGrant(SceneReward); });
}

void SceneFeature::DepositSceneReward() {
    auto* user = GetFeature<UserStateFeature>();
    while (const auto reward = user->TakePendingGrant(SceneReward)) {
        GetService<InventoryService>()->Deposit(*reward);
        // The player has moved on from it, unless it is the last one.
        const int sceneId = CurrentUserScene().sceneId - (IsCurrentSceneCompleted() ? 0 : 1);
        TrackFlow(BIAnalyticsEvent::scene_completed, CurrencyFlowType::In, *reward,
                  {{"scene_id", Value(sceneId)}});
    }
}

}  // namespace vantrel
