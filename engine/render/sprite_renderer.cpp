#include "engine/render/sprite_renderer.h"

#include <utility>

#include "engine/render/draw_list.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

Vec2 SpriteRenderer::Size() const {
    if (_size.x != 0 || !_sprite) return _size;
    return _sprite->size * 0.01f;  // 100 canvas units are one world unit
}

void SpriteRenderer::SetFlipped(bool x, bool y) {
    _flipX = x;
    _flipY = y;
}

Box SpriteRenderer::LocalBounds() const {
    const Vec2 half = Size() * 0.5f;
    return {-half, half};
}

void SpriteRenderer::Draw(DrawList& list, Color color) {
    if (!_sprite) return;
    Box place = LocalBounds();
    if (_flipX) std::swap(place.min.x, place.max.x);
    if (_flipY) std::swap(place.min.y, place.max.y);
    list.AddSprite(*_sprite, Object().World(), place, PackColor(color));
}

}  // namespace vantrel
