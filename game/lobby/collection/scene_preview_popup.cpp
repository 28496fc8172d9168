/*
 * Places gardens into pictures and runs the full-screen preview that pages through them.
 * ShowGarden and UpdateGarden also serve the cards of the collection. The popup's controller
 * gathers the owned gardens and fills pages on request, while its view checks the page size in
 * each late update and lays the pages out again when it has changed.
 */
#include "game/lobby/collection/scene_preview_popup.h"

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "framework/controllers/controller_factory.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/garden/scene_view.h"

namespace vantrel {

void ShowGarden(ControllerFactory& factory, const SceneFeature& gardens, int sceneId,
                SceneObject& landscape) {
    // Create may give null; then nothing is added and the update below goes over whatever the
    // landscape already holds.
    if (SceneView* garden = SceneView::Create(factory, sceneId, &landscape)) garden->Object().Rect()->Fill();
    UpdateGarden(gardens, sceneId, landscape);
}

void UpdateGarden(const SceneFeature& gardens, int sceneId, SceneObject& landscape) {
    // With garden 3 current, garden 4 shows all its items, while 2 and 3 show those that are
    // available.
    const bool isToCome = sceneId > gardens.CurrentScene().sceneId;
    for (SceneItemView* item : landscape.GetAllBelow<SceneItemView>()) {
        item->Object().SetActive(isToCome || gardens.IsSceneItemAvailable(sceneId, item->_itemId));
    }
}

bool SceneCanvasView::FitPages() {
    RectTransform &window = *_gardens->Object().Rect(), &page = *_page->Object().Rect();
    const float width = Engine().camera->Visible().Size().x / Canvas::WorldPerUnit;
    // The page is never narrower than the canvas width, even in a narrow window, and keeps the
    // window's height.
    const Vec2 size{std::max(width, Canvas::Width), window.Size().y};
    // Without this the caller would rebuild the list in every frame.
    if (page.Size() == size) return false;
    window.SetSize(size);
    page.SetSize(size);
    return true;
}

void SceneCanvasView::OnLateUpdate() {
    // Read before the pages are resized, since the new width shifts which page is in view.
    const int shown = _pages->GetMinVisibleIndex();
    if (!FitPages()) return;
    _gardens->Refresh(_gardens->TotalElementsCount());
    _pages->SetToCenter(shown);
}

void SceneCanvasController::OnViewLoaded() {
    std::vector<const SceneConfig*> gardens;
    size_t first = 0;
    for (const SceneConfig& garden : GetConfig<SceneConfigurations>()->_sceneConfigs) {
        if (garden.sceneId > GetFeature<SceneFeature>()->CurrentScene().sceneId) continue;
        // Taken before the push, so it is the index among owned gardens: for ids 1, 2, 3 and a tap
        // on 2 it is 1.
        if (garden.sceneId == _garden.sceneId) first = gardens.size();
        gardens.push_back(&garden);
    }
    const int count = static_cast<int>(gardens.size());
    PooledScrollRect& list = *View()->_gardens;
    list.SetInfinite(count > 1);
    // The size must be right before Refresh fills the pages, and SetToCenter needs the pages to be
    // there.
    View()->FitPages();
    // The list of pointers is copied into the callback, because the local one ends with this
    // method.
    list.SetFill([this, gardens](SceneObject& page, int index) {
        ShowPage(*page.Get<ScenePreviewItemView>(), *gardens[static_cast<size_t>(index)]);
    });
    list.Refresh(count);
    View()->_pages->SetToCenter(static_cast<int>(first));
    Listen(View()->_button, [this] { View()->Close(); });
}

void SceneCanvasController::ShowPage(ScenePreviewItemView& page, const SceneConfig& garden) {
    // A pooled page may still hold another garden, so the container is emptied first. The loop
    // ends only if Destroy takes the child out of Children at once.
    page._title->Translate(garden.name);
    while (!page._sceneContainer->Children().empty()) page._sceneContainer->Children().back()->Destroy();
    ShowGarden(*Factory(), *GetFeature<SceneFeature>(), garden.sceneId, *page._sceneContainer);
}

}  // namespace vantrel
