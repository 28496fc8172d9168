#pragma once

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/base/math.h"
#include "engine/records/color.h"
#include "engine/render/material.h"
#include "engine/scene/component.h"

namespace vantrel {

class DrawList;

/// The nearest order that an `int` can hold. Tiles compute theirs from values that may lie at the very end of
/// the range.
inline int ClampOrder(int64_t order) {
    return static_cast<int>(
        std::clamp<int64_t>(order, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

/// The sorting layers, from back to front. The names are those that view files use.
enum class SortingLayer : int8_t { Default, UI_Screen, UI_GameAnimation, UI_Particles, Popups, System };
BOOST_DESCRIBE_ENUM(SortingLayer, Default, UI_Screen, UI_GameAnimation, UI_Particles, Popups, System)

/// A component that can be seen, or touched, or both: sprites, images, labels, touch areas.
///
/// What lies in front is decided by the sorting layer, then the order, then the smaller z, then the later
/// place in the tree. A `SortingGroup` above (a canvas is one) gives one layer and order to everything below
/// it.
class Drawable : public Component {
public:
    Color GetColor() const { return _color; }
    void SetColor(Color color) { _color = color; }
    float Alpha() const { return _color.a; }
    void SetAlpha(float alpha) { _color.a = alpha; }

    SortingLayer Layer() const { return _sortingLayer; }
    int Order() const { return _order; }
    /// Sets layer and order. An order beyond the range of `int` counts as its end.
    void SetSorting(SortingLayer layer, int64_t order);

    Material& GetMaterial() { return _material; }
    void SetMaterial(Material material) { _material = std::move(material); }

    bool TakesTouches() const { return _takesTouches; }
    void SetTakesTouches(bool takes) { _takesTouches = takes; }

    /// What it covers, in the object's own space. Touches go by that.
    virtual Box LocalBounds() const = 0;
    /// The room that it would like in its parent's layout, in canvas units; none for "as it is".
    virtual Vec2 PreferredSize() { return {}; }
    /// `color` is its own, made fainter by the groups above.
    virtual void Draw(DrawList& list, Color color) = 0;

    void JoinDrawing(DrawOrder& order) override;

protected:
    bool _takesTouches = false;

private:
    Color _color;
    SortingLayer _sortingLayer = SortingLayer::Default;
    int _order = 0;
    Material _material;

    BOOST_DESCRIBE_CLASS(Drawable, (Component), (), (_takesTouches),
                         (_color, _sortingLayer, _order, _material))
};

}  // namespace vantrel
