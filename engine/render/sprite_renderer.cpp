#include "engine/render/sprite_renderer.h"

#include "engine/render/draw_list.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

Vec2 SpriteRenderer::Size() const {
    if (_size.x != 0 || !_sprite) return _size;
    return _sprite->size * 0.01f;  // 100 canvas units are one world unit
}

Box SpriteRenderer::LocalBounds() const {
    const Vec2 half = Size() * 0.5f;
    return {-half, half};
}

void SpriteRenderer::Draw(DrawList& list, Color color) {
    if (!_sprite) return;
    list.AddSprite(*_sprite, Object().World(), LocalBounds(), PackColor(color));
}

}  // namespace vantrel
