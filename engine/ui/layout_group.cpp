#include "engine/ui/layout_group.h"

#include <algorithm>

#include "engine/render/drawable.h"
#include "engine/scene/scene.h"

namespace vantrel {

void LayoutGroup::SetChildControlsSize(bool width, bool height) {
    _controlWidth = width;
    _controlHeight = height;
    _isDirty = true;
}

std::vector<SceneObject*> LayoutGroup::Children() const {
    std::vector<SceneObject*> children;
    for (const auto& child : Object().Children()) {
        const auto* element = child->Get<LayoutElement>();
        if (child->IsActiveSelf() && child->Rect() && !(element && element->IsIgnored())) children.push_back(child.get());
    }
    return children;
}

Vec2 LayoutGroup::SizeOf(const SceneObject& child) const {
    const Vec2 own = child.Rect()->Size();
    Vec2 wanted = own;
    if (const auto* group = child.Get<LayoutGroup>()) {
        wanted = group->PreferredSize();
    } else if (auto* drawable = child.Get<Drawable>()) {
        if (const Vec2 preferred = drawable->PreferredSize(); preferred != Vec2{}) wanted = preferred;
    }
    if (const auto* element = child.Get<LayoutElement>()) {
        if (element->WantedSize().x >= 0) wanted.x = element->WantedSize().x;
        if (element->WantedSize().y >= 0) wanted.y = element->WantedSize().y;
        wanted = {std::max(wanted.x, element->MinimumSize().x), std::max(wanted.y, element->MinimumSize().y)};
    }
    return {_controlWidth ? wanted.x : own.x, _controlHeight ? wanted.y : own.y};
}

Vec2i LayoutGroup::GridShape(size_t count) const {
    const int cells = static_cast<int>(count);
    if (_columns > 0) return {_columns, (cells + _columns - 1) / _columns};
    if (_rows > 0) return {(cells + _rows - 1) / _rows, _rows};
    const float room = Object().Rect()->Size().x - _paddingMin.x - _paddingMax.x + _spacing.x;
    const int fitting = std::max(static_cast<int>(room / std::max(_cellSize.x + _spacing.x, 1.0f) + 0.001f), 1);
    return {std::min(fitting, std::max(cells, 1)), (cells + fitting - 1) / fitting};
}

Vec2 LayoutGroup::PreferredSize() const {
    const std::vector<SceneObject*> children = Children();
    Vec2 size;
    if (_kind == LayoutKind::Grid) {
        const Vec2i shape = GridShape(children.size());
        size = {static_cast<float>(shape.x) * (_cellSize.x + _spacing.x) - _spacing.x,
                static_cast<float>(shape.y) * (_cellSize.y + _spacing.y) - _spacing.y};
    } else {
        for (const SceneObject* child : children) {
            const Vec2 own = SizeOf(*child);
            const bool isFirst = child == children.front();
            if (_kind == LayoutKind::Row) {
                size = {size.x + own.x + (isFirst ? 0 : _spacing.x), std::max(size.y, own.y)};
            } else {
                size = {std::max(size.x, own.x), size.y + own.y + (isFirst ? 0 : _spacing.y)};
            }
        }
    }
    return size + _paddingMin + _paddingMax;
}

void LayoutGroup::PutAt(SceneObject& child, const SceneObject& parent, Vec2 center) {
    const RectTransform& rect = *child.Rect();
    const Vec2 toPivot = (rect.Pivot() - Vec2{0.5f, 0.5f}) * rect.Size() * child.LocalScale();
    child.SetLocalPosition({parent.Rect()->LocalBox().min + center + toPivot, child.LocalPosition().z});
}

void LayoutGroup::PlaceLine(const std::vector<SceneObject*>& children, Vec2 room) {
    const bool isRow = _kind == LayoutKind::Row;
    float Vec2::*along = isRow ? &Vec2::x : &Vec2::y;
    float Vec2::*across = isRow ? &Vec2::y : &Vec2::x;
    const bool sharesRest = isRow ? _expandWidth : _expandHeight, fillsAcross = isRow ? _expandHeight : _expandWidth;
    const bool controlsAlong = isRow ? _controlWidth : _controlHeight, controlsAcross = isRow ? _controlHeight : _controlWidth;

    std::vector<Vec2> sizes;
    float total = _spacing.*along * static_cast<float>(children.size() - 1);
    for (const SceneObject* child : children) {
        sizes.push_back(SizeOf(*child));
        total += sizes.back().*along;
    }
    const float extra = sharesRest ? std::max(room.*along - total, 0.0f) / static_cast<float>(children.size()) : 0;
    const float slack = room.*along - total - extra * static_cast<float>(children.size());
    // A column runs from the top down.
    float position = isRow ? _paddingMin.x + slack * _alignment.x : _paddingMin.y + room.y - slack * (1 - _alignment.y);
    for (size_t i = 0; i < children.size(); ++i) {
        Vec2 cell = sizes[i];
        cell.*along += extra;
        Vec2 size = sizes[i];
        if (controlsAlong) size.*along = cell.*along;
        if (controlsAcross && fillsAcross) size.*across = room.*across;
        if (children[i]->Rect()->Size() != size) children[i]->Rect()->SetSize(size);

        Vec2 center;
        center.*along = position + (isRow ? cell.*along / 2 : -cell.*along / 2);
        center.*across = _paddingMin.*across + size.*across / 2 + (room.*across - size.*across) * _alignment.*across;
        PutAt(*children[i], Object(), center);
        position += (isRow ? 1.0f : -1.0f) * (cell.*along + _spacing.*along);
    }
}

void LayoutGroup::PlaceGrid(const std::vector<SceneObject*>& children, Vec2 room) {
    const int count = static_cast<int>(children.size());
    const Vec2i shape = GridShape(children.size());
    const Vec2 step = _cellSize + _spacing;
    const float height = static_cast<float>(shape.y) * step.y - _spacing.y;
    const float top = _paddingMin.y + room.y - (room.y - height) * (1 - _alignment.y);
    for (int i = 0; i < count; ++i) {
        const int row = i / shape.x, inRow = std::min(shape.x, count - row * shape.x);  // the last row may be shorter
        const float width = static_cast<float>(inRow) * step.x - _spacing.x;
        const float left = _paddingMin.x + (room.x - width) * _alignment.x;
        SceneObject& child = *children[static_cast<size_t>(i)];
        if (child.Rect()->Size() != _cellSize) child.Rect()->SetSize(_cellSize);
        PutAt(child, Object(),
              {left + static_cast<float>(i % shape.x) * step.x + _cellSize.x / 2,
               top - static_cast<float>(row) * step.y - _cellSize.y / 2});
    }
}

void LayoutGroup::Rebuild() {
    if (!Object().Rect()) return;
    const Vec2 preferred = PreferredSize();
    Vec2 size = Object().Rect()->Size();
    if (_fitWidth) size.x = preferred.x;
    if (_fitHeight) size.y = preferred.y;
    if (size != Object().Rect()->Size()) Object().Rect()->SetSize(size);
    _isDirty = false;
    _placedSize = preferred;
    _orderVersion = GetScene().OrderVersion();

    const std::vector<SceneObject*> children = Children();
    if (children.empty()) return;
    const Vec2 room = size - _paddingMin - _paddingMax;
    if (_kind == LayoutKind::Grid) {
        PlaceGrid(children, room);
    } else {
        PlaceLine(children, room);
    }
    for (SceneObject* child : children) {
        if (auto* inner = child->Get<LayoutGroup>(); inner && inner->_isDirty) inner->Rebuild();
    }
}

void LayoutGroup::OnLayout() {
    if (_isDirty || _orderVersion != GetScene().OrderVersion() || _placedSize != PreferredSize()) Rebuild();
}

}  // namespace vantrel
