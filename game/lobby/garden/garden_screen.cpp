#include "game/lobby/garden/garden_screen.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/lobby/garden/clover_info_popup.h"
#include "game/lobby/garden/scene_reward_popup.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"

namespace vantrel {

namespace {

constexpr float RevealTime = 0.55f;
constexpr float RemovalDelay = 0.3f;  ///< what makes room goes while the new thing grows
constexpr float ButtonsDelay = 1.1f;  ///< first the player looks at it
constexpr float CompleteDelay = 1.4f;

}  // namespace

void SceneItemView::Reveal() {
    const Vec2 scale = Object().LocalScale();
    Object().SetActive(true);
    Object().SetLocalScale(0);
    Engine().tweens->Scale(Object(), scale, RevealTime)->SetEase(Ease::OutBack);
}

SceneItemView* SceneView::Find(int itemId) const {
    for (SceneItemView* item : Items()) {
        if (item->_id == itemId) return item;
    }
    return nullptr;
}

BaseController* GardenScreenView::CreateController(BaseController& parent) {
    return &parent.CreateOver<GardenScreenController>(*this);
}

void GardenScreenController::OnViewLoaded() {
    _feature = GetFeature<SceneFeature>();
    View()->_itemButton->Object().SetActive(false);
    Listen(View()->_backBtn, [this] { OnSceneHide.Raise(); });
    Keep(GetService<InventoryService>()->Subscribe(ItemType::Clovers, [this](ItemFeature&) {
        if (View()->Object().IsActive() && !_buttons.empty()) UpdateButtons();
    }));
    LoadScene();
    View()->Object().SetActive(false);
}

void GardenScreenController::OnChildrenDisposed() {
    if (_scene) _scene->DestroyView();
}

void GardenScreenController::LoadScene() {
    if (_scene) _scene->DestroyView();
    _sceneId = _feature->CurrentScene().sceneId;
    _scene = Factory()->CreateView<SceneView>("scene_view_" + std::to_string(_sceneId));
    ContentsHint::Give(*View()->_chest, _feature->GetSceneReward(_sceneId));
    ShowAvailableItems();
    UpdateProgress();
}

void GardenScreenController::ShowAvailableItems() {
    if (!_scene) return;
    for (SceneItemView* item : _scene->Items())
        item->Object().SetActive(_feature->IsSceneItemAvailable(_sceneId, item->_id));
}

void GardenScreenController::HideAllItems() {
    if (!_scene) return;
    for (SceneItemView* item : _scene->Items()) item->Object().SetActive(false);
}

void GardenScreenController::UpdateProgress() {
    const SceneConfig& scene = _feature->CurrentScene();
    const int achieved = _feature->AchievedItems(),
              all = _itemsToAchieve = SceneFeature::ItemsToAchieve(scene);
    View()->_gardenTitle->Translate(scene.name);
    View()->_progressText->SetText(std::to_string(achieved) + " / " + std::to_string(all));
    View()->_progressBar->SetFillAmount(all > 0 ? static_cast<float>(achieved) / static_cast<float>(all) : 0);
    View()->_lastGardenGrp->SetActive(achieved == all);
    View()->_chest->SetActive(achieved < all);
}

void GardenScreenController::OnSceneShow() {
    UpdateProgress();
    View()->In();
    UpdateButtons();
    if (!_buttons.empty() && _feature->CanUpgrade())
        GetFeature<LobbyHintsFeature>()->ShowSceneUpgradeTooltip(_buttons.front()->Object());
}

void GardenScreenController::Close() {
    RemoveButtons();
    View()->Out();
}

void GardenScreenController::RemoveButtons() {
    for (const auto& button : _buttons) {
        if (button) button->DestroyView();
    }
    _buttons.clear();
    _buttonClicks.clear();
}

void GardenScreenController::UpdateButtons() {
    RemoveButtons();
    SceneObject& first = View()->_itemButton->Object();
    const int64_t clovers = GetService<InventoryService>()->GetAmount(ItemType::Clovers);
    for (const SceneItemConfiguration& item : _feature->CurrentScene().itemConfigs) {
        const SceneItemView* place = _scene && _feature->CanBeBought(item) ? _scene->Find(item.id) : nullptr;
        if (!place) continue;
        auto& button = *first.Copy(first.Parent()).Get<SceneItemButtonView>();
        const Vec2 center = place->Object().Rect()->WorldCenter();
        button.Object().SetWorldPosition({center.x, center.y, 0});
        button._price->SetText(std::to_string(item.price));
        button._affordable->SetActive(clovers >= item.price);
        button.Object().SetActive(true);
        _buttonClicks.push_back(button._button->AddListener([this, item, &button] { Buy(item, button); }));
        _buttons.push_back(button);
    }
}

void GardenScreenController::Buy(SceneItemConfiguration item, SceneItemButtonView& button) {
    const Vec3 place = button.Object().WorldPosition();
    // The buttons must not answer the clovers' going.
    const std::vector<Ref<SceneItemButtonView>> buttons = std::exchange(_buttons, {});
    if (!_feature->BuySceneItem(item)) {
        _buttons = buttons;
        GetService<PopupService>()->ShowNew<CloverInfoPopupController>(PopupDisplayMode::Regular);
        return;
    }
    LetLeave(false);
    _buttons = buttons;
    RemoveButtons();
    const auto reveal = WhileAlive([this, id = item.id] { Reveal(id); });
    if (!_clovers) return reveal();
    const auto landed = [](int) { PlaySound("sfx_clover"); };
    SceneObject& icon = _clovers->_icon->Object();
    FlyIcons(icon, icon.WorldPosition(), place, std::min(item.price, 8), landed, reveal);
}

/// While something grows the player stays, or the garden's thanks would come in the middle of a level.
void GardenScreenController::LetLeave(bool canLeave) {
    View()->_backBtn->SetInteractable(canLeave);
    auto* toLevels = _clovers ? _clovers->Object().Get<ExtendedButton>() : nullptr;
    if (toLevels) toLevels->SetInteractable(canLeave);
}

void GardenScreenController::Reveal(int itemId) {
    Tweens& tweens = *View()->Engine().tweens;
    PlaySound("sfx_reveal");
    if (SceneItemView* item = _scene->Find(itemId)) {
        const Vec2 center = item->Object().Rect()->WorldCenter();
        View()->_petals->Object().SetWorldPosition({center.x, center.y, 0});
        View()->_petals->Play();
        item->Reveal();
    }
    tweens.DelayedCall(View(), RemovalDelay, [this] {
        for (SceneItemView* item : _scene->Items()) {
            if (item->Object().IsActive() && !_feature->IsSceneItemAvailable(_sceneId, item->_id))
                item->Object().SetActive(false);
        }
    });
    const bool isComplete = _feature->IsCompleted(_sceneId);
    if (isComplete) {  // the player's progress is that of the next garden already
        const std::string all = std::to_string(_itemsToAchieve);
        View()->_progressText->SetText(all + " / " + all);
        View()->_progressBar->SetFillAmount(1);
    } else {
        UpdateProgress();
    }
    tweens.DelayedCall(View(), isComplete ? CompleteDelay : ButtonsDelay, [this, isComplete] {
        LetLeave(true);
        isComplete ? CompleteScene() : UpdateButtons();
    });
}

void GardenScreenController::CompleteScene() {
    auto popup = Factory()->Create<SceneRewardPopupController>();
    popup->Closed = WhileAlive([this] {
        if (_feature->CurrentScene().sceneId != _sceneId) LoadScene();
        UpdateProgress();
        UpdateButtons();
    });
    GetService<PopupService>()->Show(std::move(popup));
}

}  // namespace vantrel
