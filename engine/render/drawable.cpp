#include "engine/render/drawable.h"

#include "engine/render/draw_order.h"
#include "engine/scene/scene.h"

namespace vantrel {

void Drawable::SetSorting(SortingLayer layer, int64_t order) {
    if (layer == _sortingLayer && order == _order) return;
    _sortingLayer = layer;
    _order = ClampOrder(order);
    GetScene().OrderChanged();
}

void Drawable::JoinDrawing(DrawOrder& order) { order.Add(*this); }

}  // namespace vantrel
