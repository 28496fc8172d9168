#pragma once

#include "engine/render/drawable.h"
#include "engine/scene/links.h"

namespace vantrel {

struct Sprite;

/// A picture in the world, around its object's place. The interface uses images instead, which fill a
/// rectangle.
class SpriteRenderer : public Drawable {
public:
    const Sprite* GetSprite() const { return _sprite; }
    void SetSprite(const Sprite* sprite) { _sprite = sprite; }
    /// Sets the size in world units; without it the sprite has the size in which it was drawn.
    void SetSize(Vec2 size) { _size = size; }
    Vec2 Size() const;

    Box LocalBounds() const override;
    void Draw(DrawList& list, Color color) override;

private:
    const Sprite* _sprite = nullptr;
    Vec2 _size;

    BOOST_DESCRIBE_CLASS(SpriteRenderer, (Drawable), (), (), (_sprite, _size))
};

}  // namespace vantrel
