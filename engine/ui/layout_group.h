#pragma once

#include "engine/scene/component.h"
#include "engine/base/math.h"

namespace vantrel {

/// What an object asks of the group that places it, in canvas units; below 0 for "whatever I would take".
class LayoutElement : public Component {
public:
    Vec2 MinimumSize() const { return _minimumSize; }
    void SetMinimumSize(Vec2 size) { _minimumSize = size; }
    Vec2 WantedSize() const { return _preferredSize; }
    void SetWantedSize(Vec2 size) { _preferredSize = size; }
    bool IsIgnored() const { return _ignoreLayout; }
    void SetIgnored(bool ignored) { _ignoreLayout = ignored; }

private:
    Vec2 _minimumSize{-1, -1}, _preferredSize{-1, -1};
    bool _ignoreLayout = false;

    BOOST_DESCRIBE_CLASS(LayoutElement, (Component), (), (), (_minimumSize, _preferredSize, _ignoreLayout))
};

enum class LayoutKind : uint8_t { Row, Column, Grid };
BOOST_DESCRIBE_ENUM(LayoutKind, Row, Column, Grid)

/// Places the active children of its object in a row, a column or a grid, whenever one has come, gone or changed its
/// size. When the group goes, they stay where they are.
class LayoutGroup : public Component {
public:
    void SetSpacing(Vec2 spacing) { _spacing = spacing; }
    void SetChildControlsSize(bool width, bool height);

    /// The room that all children would take, with padding.
    Vec2 PreferredSize() const;
    /// Now, instead of at the end of the frame.
    void Rebuild();

    void OnLayout() override;
    void OnRectChanged() override { _isDirty = true; }

private:
    std::vector<SceneObject*> Children() const;
    Vec2 SizeOf(const SceneObject& child) const;
    void PlaceLine(const std::vector<SceneObject*>& children, Vec2 room);
    void PlaceGrid(const std::vector<SceneObject*>& children, Vec2 room);
    Vec2i GridShape(size_t count) const;
    static void PutAt(SceneObject& child, const SceneObject& parent, Vec2 center);

    LayoutKind _kind = LayoutKind::Row;
    Vec2 _paddingMin, _paddingMax;  ///< left and bottom, right and top
    Vec2 _spacing;
    Vec2 _alignment{0.5f, 0.5f};    ///< 0 is left or bottom, 1 right or top
    bool _controlWidth = false, _controlHeight = false;  ///< children get the size that they would like
    bool _expandWidth = false, _expandHeight = false;    ///< and share what is left
    bool _fitWidth = false, _fitHeight = false;          ///< the object itself takes the size of its content
    Vec2 _cellSize{100, 100};
    int _columns = 0, _rows = 0;  ///< of a grid; 0 for as many as fit

    bool _isDirty = true;
    uint64_t _orderVersion = 0;
    Vec2 _placedSize;

    BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (), (),
                         (_kind, _paddingMin, _paddingMax, _spacing, _alignment, _controlWidth, _controlHeight,
                          _expandWidth, _expandHeight, _fitWidth, _fitHeight, _cellSize, _columns, _rows))
};

}  // namespace vantrel
