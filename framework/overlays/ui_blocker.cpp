#include "framework/overlays/ui_blocker.h"

#include <algorithm>
#include <tuple>

#include "framework/controllers/controller_factory.h"

namespace vantrel {

void UiBlockerView::SetShade(bool isWanted) {
    _wantsShade = isWanted;
    _isForNext = false;
    ShowTopmost(Object().GetScene());
}

void UiBlockerView::LeaveAtOnce() {
    if (std::exchange(_wantsShade, false)) ShowTopmost(Object().GetScene(), true);
}

CanvasGroup* UiBlockerView::SeenShade(const Scene& scene) {
    for (const auto& root : scene.Roots()) {
        const auto* blocker = root->IsGone() ? nullptr : root->Get<UiBlockerView>();
        if (blocker && blocker->_hasShade) return blocker->_canvasGroup.Get();
    }
    return nullptr;
}

void UiBlockerView::Switch(bool isOn) {
    for (Transition* transition : Object().GetAll<Transition>()) transition->KillTweens();
    Object().SetActive(isOn);
    _canvasGroup->SetAlpha(isOn ? 1 : 0);
}

void UiBlockerView::ShowTopmost(const Scene& scene, bool isHandedOn) {
    std::vector<UiBlockerView*> blockers;
    for (const auto& root : scene.Roots()) {
        auto* blocker = root->IsGone() ? nullptr : root->Get<UiBlockerView>();
        if (blocker) blockers.push_back(blocker);
    }
    const bool hasNext = std::ranges::any_of(
        blockers, [](const auto* blocker) { return blocker->_wantsShade && !blocker->_isForNext; });
    for (UiBlockerView* blocker : blockers) {
        if (!hasNext || !std::exchange(blocker->_isForNext, false)) continue;
        blocker->_wantsShade = false;
        isHandedOn = isHandedOn || blocker->_hasShade;
    }
    const auto rank = [](const UiBlockerView* blocker) {
        const Canvas& canvas = *blocker->Object().Get<Canvas>();
        return std::tuple(blocker->_wantsShade, canvas.Layer(), canvas.Order());
    };
    const auto top =
        std::ranges::max_element(blockers, [&](const auto* a, const auto* b) { return rank(a) < rank(b); });
    const auto texts = std::ranges::count_if(
        blockers, [](const UiBlockerView* blocker) { return blocker->_wantsShade && blocker->_isBelowText; });
    for (UiBlockerView* blocker : blockers) {
        const bool hasShade = blocker->_wantsShade && blocker == *top;
        if (hasShade && blocker->_night) blocker->_night->SetActive(texts > 1);
        if (std::exchange(blocker->_hasShade, hasShade) == hasShade) continue;
        if (isHandedOn)
            blocker->Switch(hasShade);
        else
            hasShade ? blocker->In() : blocker->Out();
    }
}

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
    if (!isTransparent) view->SetShade(true);
    return controller;
}

}  // namespace vantrel
