#include "engine/render/draw_groups.h"

#include "engine/render/draw_order.h"
#include "engine/scene/scene.h"

namespace vantrel {

void SortingGroup::SetSorting(SortingLayer layer, int64_t order) {
    if (layer == _layer && order == _order) return;
    _layer = layer;
    _order = ClampOrder(order);
    GetScene().OrderChanged();
}

void SortingGroup::JoinDrawing(DrawOrder& order) { order.OpenGroup(*this); }
void CanvasGroup::JoinDrawing(DrawOrder& order) { order.Fade(*this); }

bool CanvasGroup::LetsInteract(const SceneObject& object) {
    for (const SceneObject* each = &object; each; each = each->Parent()) {
        const auto* group = each->Get<CanvasGroup>();
        if (!group || !group->IsActive()) continue;
        if (!group->IsInteractable()) return false;
        if (group->IgnoresParentGroups()) break;
    }
    return true;
}

void RectMask::JoinDrawing(DrawOrder& order) { order.Clip(*this); }
void Snapshot::JoinDrawing(DrawOrder& order) { order.Freeze(); }

}  // namespace vantrel
