/*
 * Places an object's children in a row, a column or a grid, and can fit the object to them.
 * OnLayout measures the children into items and stops if nothing differs from the last time;
 * otherwise it fits the object first, and then PlaceLine or PlaceGrid works out centres that Put
 * applies. Nested groups report their sizes upwards through PreferredSize, while places go
 * downwards, as Put lays out a child's own group at once.
 */
#include "engine/ui/layout_group.h"

#include <algorithm>

#include "engine/render/drawable.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout_element.h"

namespace vantrel {

namespace {

const LayoutGroup* GroupOf(const SceneObject& object) {
    const auto* group = object.Get<LayoutGroup>();
    return group && group->IsEnabled() ? group : nullptr;
}

/// What a child would take if it could choose.
Vec2 NaturalSize(const SceneObject& child) {
    Vec2 size = child.Rect()->Size();
    if (const LayoutGroup* group = GroupOf(child)) {
        size = group->PreferredSize();
    } else if (auto* drawable = child.Get<Drawable>()) {
        if (const Vec2 preferred = drawable->PreferredSize(); preferred != Vec2{}) size = preferred;
    }
    return size;
}

}  // namespace

void LayoutGroup::SetPadding(Vec2 min, Vec2 max) {
    Set(_paddingMin, min);
    Set(_paddingMax, max);
}

void LayoutGroup::SetChildControlsSize(bool width, bool height) {
    Set(_controlWidth, width);
    Set(_controlHeight, height);
}

void LayoutGroup::SetExpand(bool width, bool height) {
    Set(_expandWidth, width);
    Set(_expandHeight, height);
}

void LayoutGroup::SetFit(bool width, bool height) {
    Set(_fitWidth, width);
    Set(_fitHeight, height);
}

void LayoutGroup::SetConstraint(Vec2i columnsAndRows) {
    Set(_columns, columnsAndRows.x);
    Set(_rows, columnsAndRows.y);
}

// Two passes: the ordinary children, then those marked as last, with the second skipped if the
// first met none of them. Inactive or ignored children and those without a rectangle are passed
// over.
template <class Visit>
void LayoutGroup::ForEachChild(Visit&& visit) const {
    bool isAnyLast = false;
    for (const bool isLast : {false, true}) {
        for (const auto& child : Object().Children()) {
            if (!child->IsActiveSelf() || !child->Rect()) continue;
            const auto* element = child->Get<LayoutElement>();
            if (element && element->IsIgnored()) continue;
            const bool comesLast = element && element->IsLast();
            isAnyLast = isAnyLast || comesLast;
            if (comesLast == isLast) visit(*child);
        }
        if (!isAnyLast) return;
    }
}

LayoutGroup::Item LayoutGroup::Measure(const SceneObject& child) const {
    const Vec2 scale = _countScale ? child.LocalScale() : Vec2{1, 1};
    Vec2 own = child.Rect()->Size();
    const LayoutGroup* group = GroupOf(child);
    const bool fits = group && (group->_fitWidth || group->_fitHeight);
    // In a line nothing would change this child's size, so what it has is both its least and its
    // wish.
    if (!_controlWidth && !_controlHeight && !fits) return {child.Id(), own * scale, own * scale, scale};

    const Vec2 natural = NaturalSize(child);
    // A child group that fits itself may not have done so yet, so its coming size counts instead
    // of the present one.
    if (group && group->_fitWidth) own.x = natural.x;
    if (group && group->_fitHeight) own.y = natural.y;
    const auto* element = child.Get<LayoutElement>();
    const Vec2 least = element ? element->MinimumSize() : Vec2{},
               preferred = element ? element->PreferredSize() : Vec2{-1, -1};
    // Raised to the least, because the clamp in PlaceLine needs wanted not to be below it. A wish
    // of -1 with a natural 80 and a least of 100 gives 100.
    const Vec2 wanted{std::max(preferred.x < 0 ? natural.x : preferred.x, least.x),
                      std::max(preferred.y < 0 ? natural.y : preferred.y, least.y)};
    return {child.Id(), Vec2{_controlWidth ? least.x : own.x, _controlHeight ? least.y : own.y} * scale,
            Vec2{_controlWidth ? wanted.x : own.x, _controlHeight ? wanted.y : own.y} * scale, scale};
}

Vec2i LayoutGroup::GridShape(int count) const {
    // Rounded up: 7 children in 3 columns take 3 rows. Columns win if both are set.
    if (_columns > 0) return {_columns, (count + _columns - 1) / _columns};
    if (_rows > 0) return {(count + _rows - 1) / _rows, _rows};
    // One spacing is added, as n cells have n - 1 gaps: 320 inside the padding with cells of 100
    // and gaps of 10 gives 330 / 110 = 3. The 0.001 below keeps rounding from losing the last
    // column.
    const float room = Object().Rect()->Size().x - _paddingMin.x - _paddingMax.x + _spacing.x;
    const int fitting =
        std::max(static_cast<int>(room / std::max(_cellSize.x + _spacing.x, 1.0f) + 0.001f), 1);
    return {std::min(fitting, std::max(count, 1)), (count + fitting - 1) / fitting};
}

Vec2 LayoutGroup::PreferredSize() const {
    Vec2 size;
    int count = 0;
    ForEachChild([&](const SceneObject& child) {
        ++count;
        if (_kind == LayoutKind::Grid) return;
        const Vec2 wanted = Measure(child).wanted, gap = count > 1 ? _spacing : Vec2{};
        if (_kind == LayoutKind::Row) {
            size = {size.x + wanted.x + gap.x, std::max(size.y, wanted.y)};
        } else {
            size = {std::max(size.x, wanted.x), size.y + wanted.y + gap.y};
        }
    });
    if (_kind == LayoutKind::Grid && count > 0) {
        // Every cell brings a gap and the surplus one is taken off: 3 columns of 100 with gaps of
        // 10 make 3 * 110 - 10 = 320.
        const Vec2i shape = GridShape(count);
        size = Vec2{static_cast<float>(shape.x), static_cast<float>(shape.y)} * (_cellSize + _spacing) -
               _spacing;
    }
    return size + _paddingMin + _paddingMax;
}

void LayoutGroup::Put(SceneObject& child, Vec2 center, Vec2 size, Vec2 scale) const {
    RectTransform& rect = *child.Rect();
    const bool isGrid = _kind == LayoutKind::Grid;
    Vec2 own = rect.Size();
    // The size comes in the group's units and the rectangle's own is the one before scaling: 100
    // at scale 2 is set as 50. A scale of 0 keeps the old size, as it cannot be divided by.
    if ((_controlWidth || isGrid) && scale.x != 0) own.x = size.x / scale.x;
    if ((_controlHeight || isGrid) && scale.y != 0) own.y = size.y / scale.y;
    if (own != rect.Size()) rect.SetSize(own);
    // The position is the pivot's, not the centre's: pivot (0, 1) and a size of 100 x 40 give
    // (-50, 20).
    const Vec2 toPivot = (rect.Pivot() - Vec2{0.5f, 0.5f}) * size;
    child.SetLocalPosition({Object().Rect()->LocalBox().min + center + toPivot, child.LocalPosition().z});
    // Its own children may hang on its size, and its turn in this frame may be over.
    if (auto* inner = child.Get<LayoutGroup>(); inner && inner->IsActive()) inner->OnLayout();
}

void LayoutGroup::PlaceLine(Vec2 room) {
    const bool isRow = _kind == LayoutKind::Row;
    float Vec2::*along = isRow ? &Vec2::x : &Vec2::y;
    float Vec2::*across = isRow ? &Vec2::y : &Vec2::x;
    const bool expandsAlong = isRow ? _expandWidth : _expandHeight,
               expandsAcross = isRow ? _expandHeight : _expandWidth;
    const bool controlsAlong = isRow ? _controlWidth : _controlHeight,
               controlsAcross = isRow ? _controlHeight : _controlWidth;

    // At least 1, since OnLayout returns earlier without items; the division by it below counts on
    // that.
    const float count = static_cast<float>(_items.size());
    float least = _spacing.*along * (count - 1), wanted = least;
    for (const Item& item : _items) {
        least += item.least.*along;
        wanted += item.wanted.*along;
    }
    const float space = room.*along;
    // If there is too little room, all children give up the same share of what they want beyond the least. If
    // there is too much, they may get it in equal parts.
    const float granted = wanted > least ? std::clamp((space - least) / (wanted - least), 0.0f, 1.0f) : 1;
    // Above 0 just when the wishes are met in full: a space of 300, wishes of 200 and 4 children
    // give 25 for each.
    const float extra = expandsAlong ? std::max(space - wanted, 0.0f) / count : 0;
    const float taken = Lerp(least, wanted, granted) + extra * count;
    // The alignment decides how much of the free space goes before the first child. If even the
    // least does not fit, that space is below 0 and the children stick out by the same rule.
    float position =
        (space - taken) * (isRow ? _alignment.x : 1 - _alignment.y);  // a column runs from the top down

    // Keeps step with ForEachChild, which filled the items in the same order in OnLayout.
    size_t next = 0;
    ForEachChild([&](SceneObject& child) {
        const Item& item = _items[next++];
        const float cell = Lerp(item.least.*along, item.wanted.*along, granted) + extra;
        Vec2 size;
        size.*along = controlsAlong ? cell : item.wanted.*along;
        size.*across = item.wanted.*across;
        if (controlsAcross) {
            size.*across = expandsAcross ? room.*across
                                         : std::clamp(room.*across, item.least.*across, item.wanted.*across);
        }
        // A column's positions count from the top, places from below: in a space of 300 the first
        // cell of 40 begins at 260.
        const float low = isRow ? position : space - position - cell;
        Vec2 center = _paddingMin + size * 0.5f + (room - size) * _alignment;
        // A child whose size is not controlled may be smaller than its cell and is aligned within
        // it.
        center.*along = _paddingMin.*along + low + size.*along / 2 + (cell - size.*along) * _alignment.*along;
        Put(child, center, size, item.scale);
        position += cell + _spacing.*along;
    });
}

void LayoutGroup::PlaceGrid(Vec2 room) {
    const int count = static_cast<int>(_items.size());
    const Vec2i shape = GridShape(count);
    const Vec2 step = _cellSize + _spacing;
    const float height = static_cast<float>(shape.y) * step.y - _spacing.y;
    const float top = _paddingMin.y + room.y - (room.y - height) * (1 - _alignment.y);
    int i = 0;
    ForEachChild([&](SceneObject& child) {
        const int row = i / shape.x,
                  inRow = std::min(shape.x, count - row * shape.x);  // the last one may be shorter
        const float width = static_cast<float>(inRow) * step.x - _spacing.x;
        // Aligned by the row's own width: of 7 children in 3 columns the last row has one, which
        // stands in the middle at an alignment of 0.5.
        const float left = _paddingMin.x + (room.x - width) * _alignment.x;
        const Vec2 corner{left + static_cast<float>(i % shape.x) * step.x,
                          top - static_cast<float>(row) * step.y};
        Put(child, corner + Vec2{_cellSize.x, -_cellSize.y} * 0.5f, _cellSize, {1, 1});
        ++i;
    });
}

void LayoutGroup::OnCreate() { Object().AddRect(); }

// Places the children even if they measure the same, as after one of them was moved from
// elsewhere.
void LayoutGroup::Rebuild() {
    _isDirty = true;
    OnLayout();
}

void LayoutGroup::OnLayout() {
    RectTransform& rect = *Object().Rect();
    _measured.clear();
    ForEachChild([this](const SceneObject& child) { _measured.push_back(Measure(child)); });
    if (!_isDirty && _measured == _items && _placedIn == rect.Size()) return;
    _isDirty = false;
    std::swap(_items, _measured);

    if (_fitWidth || _fitHeight) {
        const Vec2 preferred = PreferredSize(), own = rect.Size();
        const Vec2 size{_fitWidth ? preferred.x : own.x, _fitHeight ? preferred.y : own.y};
        if (size != own) rect.SetSize(size);
    }
    // Taken after the fitting, so that the group's own change of size does not cause another
    // round.
    _placedIn = rect.Size();
    if (_items.empty()) return;
    const Vec2 room = _placedIn - _paddingMin - _paddingMax;
    if (_kind == LayoutKind::Grid) {
        PlaceGrid(room);
    } else {
        PlaceLine(room);
    }
}

}  // namespace vantrel
