#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace vantrel {

enum class LayoutKind : uint8_t { Row, Column, Grid };
BOOST_DESCRIBE_ENUM(LayoutKind, Row, Column, Grid)

/// Places the active children of its object in a row, a column or a grid.
///
/// It does so when one has come, gone or changed its size, and else lets them be: a child may jump or fly in
/// the meantime. When the group goes or is switched off, they stay where they are.
class LayoutGroup : public Component {
public:
    LayoutKind Kind() const { return _kind; }
    void SetKind(LayoutKind kind) { Set(_kind, kind); }
    Vec2 Spacing() const { return _spacing; }
    void SetSpacing(Vec2 spacing) { Set(_spacing, spacing); }
    /// The room at the edges: left and bottom, right and top.
    Box Padding() const { return {_paddingMin, _paddingMax}; }
    void SetPadding(Vec2 min, Vec2 max);
    /// Sets where the children stand: 0 is left or bottom, 1 right or top.
    void SetAlignment(Vec2 alignment) { Set(_alignment, alignment); }
    void SetChildControlsSize(bool width, bool height);
    void SetExpand(bool width, bool height);
    void SetFit(bool width, bool height);
    Vec2 CellSize() const { return _cellSize; }
    void SetCellSize(Vec2 size) { Set(_cellSize, size); }
    /// Columns and rows of a grid, 0 for "as many as it takes".
    void SetConstraint(Vec2i columnsAndRows);

    /// The room that all children would take, with padding.
    Vec2 PreferredSize() const;
    /// Places the children now, instead of at the end of the frame.
    void Rebuild();

    void OnCreate() override;
    void OnLayout() override;

private:
    /// A child as the group sees it.
    struct Item {
        int id;
        Vec2 least, wanted, scale;
        bool operator==(const Item&) const = default;
    };

    template <class T>
    void Set(T& setting, T value) {
        setting = value;
        _isDirty = true;
    }
    template <class Visit>
    void ForEachChild(Visit&& visit) const;
    Item Measure(const SceneObject& child) const;
    Vec2i GridShape(int count) const;
    void PlaceLine(Vec2 room);
    void PlaceGrid(Vec2 room);
    /// Places a child; `center` counts from the lower left corner.
    void Put(SceneObject& child, Vec2 center, Vec2 size, Vec2 scale) const;

    LayoutKind _kind = LayoutKind::Row;
    Vec2 _paddingMin, _paddingMax;
    Vec2 _spacing;
    Vec2 _alignment{0.5f, 0.5f};
    /// Children get the size that they would like, or less.
    bool _controlWidth = false, _controlHeight = false;
    bool _expandWidth = false, _expandHeight = false;  ///< and share what is left
    bool _countScale = false;                    ///< a child shrunk to half its size takes half the room
    bool _fitWidth = false, _fitHeight = false;  ///< the object itself takes the size of its content
    Vec2 _cellSize{100, 100};
    int _columns = 0, _rows = 0;  ///< of a grid; with neither, as many columns as fit

    std::vector<Item> _items, _measured;
    Vec2 _placedIn;
    bool _isDirty = true;

    BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (), (),
                         (_kind, _paddingMin, _paddingMax, _spacing, _alignment, _controlWidth,
                          _controlHeight, _expandWidth, _expandHeight, _countScale, _fitWidth, _fitHeight,
                          _cellSize, _columns, _rows))
};

}  // namespace vantrel
