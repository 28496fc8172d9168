/*
 * Builds a lobby page with a card for each configured garden. When the view has loaded, the
 * controller copies the card prefab per garden, fills in what stays fixed, and leaves what can
 * change to UpdateCard, which runs again whenever a garden item is claimed. Ownership is not
 * stored but worked out from the current garden of SceneFeature.
 */
#include "game/lobby/collection/scene_collection.h"

#include "engine/scene/scene.h"
#include "engine/ui/image.h"
#include "framework/popups/popup_service.h"
#include "game/lobby/collection/scene_preview_popup.h"
#include "game/lobby/garden/scene_feature.h"

namespace vantrel {

BaseController* SceneCollectionView::CreateController(BaseController& parent) {
    return &parent.CreateOver<SceneCollectionController>(*this);
}

void SceneCollectionController::OnViewLoaded() {
    if (const auto* gardens = GetConfig<SceneConfigurations>()) {
        for (const SceneConfig& garden : gardens->_sceneConfigs) CreateCard(garden);
    }
    // The prefab is hidden after the copying, and also when there is no configuration, so it does
    // not appear as a card of its own.
    static_cast<SceneCollectionView*>(GetBaseView())->_scenePopupItemPrefab->Object().SetActive(false);
}

bool SceneCollectionController::IsOwned(const SceneConfig& garden) const {
    // Relies on ids rising in the order of play: with garden 3 current, 1 to 3 are owned and 4 is
    // locked.
    return garden.sceneId <= GetFeature<SceneFeature>()->CurrentScene().sceneId;
}

void SceneCollectionController::CreateCard(const SceneConfig& garden) {
    SceneObject& first = static_cast<SceneCollectionView*>(GetBaseView())->_scenePopupItemPrefab->Object();
    auto& card = *first.Copy(first.Parent()).Get<SceneCardView>();
    card.Object().SetName("scene_" + std::to_string(garden.sceneId));
    card._title->Translate(garden.name);
    card._tiles->Show(garden.sceneId);
    ShowGarden(*Factory(), *GetFeature<SceneFeature>(), garden.sceneId, *card._scenePreview);
    // The garden must already stand in the picture, because UpdateCard works on the things it
    // finds below it.
    UpdateCard(garden, card);
    // Garden and card are captured by reference, so both must outlive the listener.
    Listen(GetFeature<SceneFeature>()->OnSceneItemClaimed,
           [this, &garden, &card](int) { UpdateCard(garden, card); });
    Listen(card._button, [this, &garden] {
        // Asked at the tap and not when the card is made, so a garden that is reached later opens
        // without a new listener.
        if (IsOwned(garden))
            GetService<PopupService>()->ShowNew<ScenePreviewPopupController>(PopupDisplayMode::Regular,
                                                                             garden);
    });
}

void SceneCollectionController::UpdateCard(const SceneConfig& garden, SceneCardView& card) {
    const bool isOwned = IsOwned(garden);
    UpdateGarden(*GetFeature<SceneFeature>(), garden.sceneId, *card._scenePreview);
    for (Image* image : card._scenePreview->GetAllBelow<Image>())
        image->GetMaterial().SetFloat("_Grey", isOwned ? 0 : 1);
    card._tapToViewGo->SetActive(isOwned);
    card._lockIcon->SetActive(!isOwned);
}

}  // namespace vantrel
