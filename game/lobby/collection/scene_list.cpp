/*
 * Fills a list with a card for each configured garden and opens the full-screen preview from it.
 * CreateSceneItem does the work needed once per card, while ConfigureSceneItem brings a card up to
 * date and is run again on signals from SceneFeature. Taps go to CreateScenePreview, which decides
 * whether a preview may open.
 */
#include "game/lobby/collection/scene_list.h"

#include "engine/render/drawable.h"
#include "engine/scene/scene.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/ground/states/state_ids.h"
#include "game/lobby/collection/scene_preview_popup.h"
#include "game/lobby/garden/scene_feature.h"

namespace vantrel {

BaseController* BaseSceneView::CreateController(BaseController& parent) {
    return &parent.CreateOver<BaseSceneController>(*this);
}

void BaseSceneController::OnViewLoaded() {
    if (const auto* configs = GetConfig<SceneConfigurations>()) {
        for (const SceneConfig& garden : configs->_sceneConfigs) CreateSceneItem(garden);
    }
    // Hidden once the copies are made, so that the prefab does not stand in the list as a garden.
    View()->_scenePopupItemPrefab->Object().SetActive(false);
}

bool BaseSceneController::IsOwned(const SceneConfig& garden) const {
    // The current garden counts as owned: at garden 3, card 3 is open and card 4 locked.
    return garden.sceneId <= GetFeature<SceneFeature>()->CurrentScene().sceneId;
}

void BaseSceneController::CreateSceneItem(const SceneConfig& garden) {
    auto* gardens = GetFeature<SceneFeature>();
    SceneObject& first = View()->_scenePopupItemPrefab->Object();
    auto& card = *first.Copy(first.Parent()).Get<ScenePopupItemView>();
    card.Object().SetName("scene_" + std::to_string(garden.sceneId));
    card._title->Translate(garden.name);
    card._tiles->Show(garden.sceneId);
    ShowGarden(*Factory(), *gardens, garden.sceneId, *card._scenePreview);
    ConfigureSceneItem(garden, card);
    // Two signals are needed, as a card depends on two things: the claimed items decide what its
    // picture shows, and the current garden decides whether it is locked. The references to garden
    // and card must stay valid while these listeners exist.
    Listen(gardens->OnSceneItemClaimed, [this, &garden, &card](int) { ConfigureSceneItem(garden, card); });
    Listen(gardens->OnSceneChanged, [this, &garden, &card] { ConfigureSceneItem(garden, card); });
    Listen(card._button, [this, &garden] { CreateScenePreview(garden); });
}

void BaseSceneController::ConfigureSceneItem(const SceneConfig& garden, ScenePopupItemView& card) {
    const bool isOwned = IsOwned(garden);
    UpdateGarden(*GetFeature<SceneFeature>(), garden.sceneId, *card._scenePreview);
    // The value sits in the material of each part, so the whole tree below the picture is walked,
    // after UpdateGarden has chosen what is active.
    for (Drawable* part : card._scenePreview->GetAllBelow<Drawable>())
        part->GetMaterial().SetFloat("_Grey", isOwned ? 0 : 1);
    card._tapToViewGo->SetActive(isOwned);
    card._lockIcon->SetActive(!isOwned);
}

/// There is no preview in the middle of a level, whose board a garden would have to push aside.
void BaseSceneController::CreateScenePreview(const SceneConfig& garden) {
    // The preview pages through owned gardens alone, so a locked one would not be found there and
    // the first page would come up instead.
    if (!IsOwned(garden) || !GetService<ClientFSM>()->IsIn(StateId::Lobby)) return;
    GetService<PopupService>()->ShowNew<SceneCanvasController>(PopupDisplayMode::OnTopShowPrevious, garden);
}

}  // namespace vantrel
