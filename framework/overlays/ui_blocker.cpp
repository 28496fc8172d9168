#include "framework/overlays/ui_blocker.h"

#include "framework/controllers/controller_factory.h"

namespace vantrel {

std::shared_ptr<UiBlockerController> UiBlockerController::CreateUiBlocker(ControllerFactory& factory,
                                                                          SortingLayer layer, int order,
                                                                          bool isTransparent,
                                                                          const std::string& name) {
    auto* view = factory.CreateView<UiBlockerView>("PopupUiBlocker");
    if (!view) return nullptr;
    if (!name.empty()) view->Object().SetName(name);
    view->Object().Get<Canvas>()->SetSorting(layer, order - 1);
    view->_canvasGroup->SetAlpha(isTransparent ? 0 : 1);
    auto controller = factory.Create<UiBlockerController>();
    controller->AutoViewTransition = !isTransparent;
    controller->Initialize(*view, true);
    if (!isTransparent) controller->In();
    return controller;
}

}  // namespace vantrel
