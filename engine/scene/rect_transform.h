#pragma once

#include "engine/base/math.h"

namespace vantrel {

class SceneObject;

/// The rectangle of an interface element: tied to its parent's rectangle by two anchors (0 is left or bottom,
/// 1 right or top), so that it moves and stretches with it.
class RectTransform {
public:
    explicit RectTransform(SceneObject& object) : _object(object) {}

    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    /// The point of the rectangle that is its place, and around which it turns and scales.
    Vec2 Pivot() const { return _pivot; }
    /// The way from the anchors to the pivot.
    Vec2 AnchoredPosition() const { return _anchoredPosition; }
    /// The size, less the distance between the anchors.
    Vec2 SizeDelta() const { return _sizeDelta; }

    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 sizeDelta);
    /// Sets the distances of the lower left and the upper right corner from their anchors.
    void SetOffsets(Vec2 min, Vec2 max);
    /// Sets the size. The anchors stay, and whatever it takes is changed.
    void SetSize(Vec2 size);
    /// Lets the rectangle cover the whole parent.
    void Fill();

    Vec2 Size() const { return _size; }
    /// The rectangle in the object's own space, in which the pivot is (0, 0).
    Box LocalBox() const {
        return {{-_pivot.x * _size.x, -_pivot.y * _size.y},
                {(1 - _pivot.x) * _size.x, (1 - _pivot.y) * _size.y}};
    }
    /// The mean of the four corners, in the world.
    Vec2 WorldCenter() const;

private:
    friend class SceneObject;

    /// Computes place and size from the parent's rectangle, then those of the children if the size has
    /// changed.
    void Refresh();
    /// Takes a place that the object was given without regard to its anchors.
    void TakePosition(Vec2 localPosition);
    Vec2 AnchorPoint() const;

    SceneObject& _object;
    Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    Vec2 _anchoredPosition, _sizeDelta{100, 100}, _size{100, 100};
};

}  // namespace vantrel
