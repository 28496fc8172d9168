/*
 * Computes the size and local place of interface rectangles from their parents. The setters store
 * anchors, pivot, anchored position or size delta and then call Refresh, which derives the rest
 * and passes the change down the tree.
 */
#include "engine/scene/rect_transform.h"

#include "engine/scene/scene_object.h"

namespace vantrel {

namespace {

Box ParentBox(const SceneObject& object) {
    const SceneObject* parent = object.Parent();
    return parent && parent->Rect() ? parent->Rect()->LocalBox() : Box{};
}

}  // namespace

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    _anchorMin = min;
    _anchorMax = max;
    Refresh();
}

void RectTransform::SetPivot(Vec2 pivot) {
    _pivot = pivot;
    Refresh();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    _anchoredPosition = position;
    Refresh();
}

void RectTransform::SetSizeDelta(Vec2 sizeDelta) {
    _sizeDelta = sizeDelta;
    Refresh();
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    _sizeDelta = max - min;
    // With offsets (10, 10) and (-10, -10) and a central pivot, the size delta is (-20, -20) and
    // the anchored position (0, 0).
    _anchoredPosition = min + _sizeDelta * _pivot;
    Refresh();
}

void RectTransform::SetSize(Vec2 size) {
    // Solves the size formula in Refresh for the size delta, using the parent's present size.
    SetSizeDelta(size - ParentBox(_object).Size() * (_anchorMax - _anchorMin));
}

void RectTransform::Fill() {
    _anchorMin = {0, 0};
    _anchorMax = {1, 1};
    SetOffsets({}, {});
}

Vec2 RectTransform::WorldCenter() const { return _object.ToWorld(LocalBox().Center()); }

Vec2 RectTransform::AnchorPoint() const {
    const Box parent = ParentBox(_object);
    return parent.min + parent.Size() * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);
}

// The reverse of the sum in Refresh, so that a later Refresh arrives at the same place.
void RectTransform::TakePosition(Vec2 localPosition) { _anchoredPosition = localPosition - AnchorPoint(); }

void RectTransform::Refresh() {
    const Vec2 size = ParentBox(_object).Size() * (_anchorMax - _anchorMin) + _sizeDelta;
    const bool isResized = size != _size;
    _size = size;
    // PlaceAt leaves the anchored position alone, while SetLocalPosition would write it back
    // through TakePosition.
    _object.PlaceAt({AnchorPoint() + _anchoredPosition, _object.LocalPosition().z});

    // Children hang on the corners, which move with the size and with the pivot.
    for (size_t i = 0; i < _object._children.size(); ++i) {
        if (RectTransform* child = _object._children[i]->Rect()) child->Refresh();
    }
    if (!isResized) return;
    for (size_t i = 0; i < _object._components.size(); ++i) _object._components[i]->OnRectChanged();
}

}  // namespace vantrel
