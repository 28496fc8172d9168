#pragma once

#include "engine/render/drawable.h"

namespace vantrel {

/// Gives its object and all below it one place among the others: a tile with its icon, a popup with its
/// buttons.
class SortingGroup : public Component {
public:
    SortingLayer Layer() const { return _layer; }
    int Order() const { return _order; }
    void SetSorting(SortingLayer layer, int64_t order);

    /// Whether only the tree decides the order inside: whatever comes later lies in front. Otherwise layer,
    /// order and z count there too.
    virtual bool IsInTreeOrder() const { return false; }
    /// Whether all below it goes unseen and untouched while the group is switched off.
    virtual bool HidesWhenOff() const { return false; }

    void JoinDrawing(DrawOrder& order) override;

private:
    SortingLayer _layer = SortingLayer::Default;
    int _order = 0;

    BOOST_DESCRIBE_CLASS(SortingGroup, (Component), (), (), (_layer, _order))
};

/// Fades its object and all below it together, and decides whether they can be touched.
class CanvasGroup : public Component {
public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    /// Whether what lies below it answers touches and drags.
    bool IsInteractable() const { return _interactable; }
    /// Whether all groups above an object let it answer.
    static bool LetsInteract(const SceneObject& object);
    void SetInteractable(bool interactable) { _interactable = interactable; }
    /// Whether touches end here instead of going through to what lies behind. At alpha 0 they are still
    /// taken.
    bool BlocksTouches() const { return _blocksTouches; }
    void SetBlocksTouches(bool blocks) { _blocksTouches = blocks; }
    bool IgnoresParentGroups() const { return _ignoreParentGroups; }

    void JoinDrawing(DrawOrder& order) override;

private:
    float _alpha = 1;
    bool _interactable = true, _blocksTouches = true, _ignoreParentGroups = false;

    BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (), (),
                         (_alpha, _interactable, _blocksTouches, _ignoreParentGroups))
};

/// Nothing below it is seen or touched outside its object's rectangle.
class RectMask : public Component {
public:
    void JoinDrawing(DrawOrder& order) override;

private:
    BOOST_DESCRIBE_CLASS(RectMask, (Component), (), (), ())
};

/// Renders all below it to a texture and shows that for as long as nothing in it changes: for what stands
/// still and covers much, such as the hills behind a board. It shows as one piece, at the place of its
/// hindmost part.
class Snapshot : public Component {
public:
    void JoinDrawing(DrawOrder& order) override;

private:
    BOOST_DESCRIBE_CLASS(Snapshot, (Component), (), (), ())
};

}  // namespace vantrel
