#pragma once

#include "engine/base/math.h"
#include "engine/records/color.h"
#include "engine/scene/component.h"

namespace vantrel {

class DrawList;

/// From back to front. The names are those that view files use.
enum class SortingLayer : int8_t { Default, UI_Screen, UI_GameAnimation, UI_Particles, Popups, System };
BOOST_DESCRIBE_ENUM(SortingLayer, Default, UI_Screen, UI_GameAnimation, UI_Particles, Popups, System)

/// A component that can be seen, or touched, or both: sprites, images, labels, touch areas.
///
/// What lies in front is decided by the sorting layer, then the order, then the smaller z, then the later place in the
/// tree. A `SortingGroup` above (a canvas is one) gives one layer and order to everything below it.
class Drawable : public Component {
public:
    Color GetColor() const { return _color; }
    void SetColor(Color color) { _color = color; }
    float Alpha() const { return _color.a; }
    void SetAlpha(float alpha) { _color.a = alpha; }

    SortingLayer Layer() const { return _sortingLayer; }
    int Order() const { return _order; }
    void SetSorting(SortingLayer layer, int order);

    bool TakesTouches() const { return _takesTouches; }
    void SetTakesTouches(bool takes) { _takesTouches = takes; }

    /// What it covers, in the object's own space; for touches.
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

    BOOST_DESCRIBE_CLASS(Drawable, (Component), (), (_takesTouches), (_color, _sortingLayer, _order))
};

}  // namespace vantrel
