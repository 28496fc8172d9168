#include "game/events/jigsaw/puzzle_piece_view.h"

#include "engine/animation/tweens.h"
#include "engine/render/draw_list.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"

namespace vantrel {

void PuzzlePieceView::Init(const JigsawCut& cut, int piece) {
    _cut = cut;
    _piece = piece;
    _outline = cut.OutlineOf(piece);
    _triangles = Triangulate(_outline.points);
}

float PuzzlePieceView::DisplayAppearAnimation(float pace, float delay) {
    Tweens& tweens = *Engine().tweens;
    const float seconds = _appearAlphaDuration / pace;
    tweens.Fade(*this, 1, seconds)->SetEase(_appearAlphaEase)->SetDelay(delay);
    tweens.DelayedCall(this, delay, [this, &tweens] {
        Vibrate(VibrationTarget::PuzzlePieceAppearPopup);
        PlaySound("sfx_tile_board");
        tweens.PunchScale(Object(), {0.12f, 0.12f}, _appearAlphaDuration, 2);
    });
    return seconds;
}

void PuzzlePieceView::DisplayDisappearAnimation() {
    Engine().tweens->Fade(*this, 0, _disappearAlphaDuration);
}

Box PuzzlePieceView::LocalBounds() const { return Object().Rect()->LocalBox(); }

/// A plain vertex. `place` is in cells, as the outline is.
Vertex PuzzlePieceView::VertexAt(Vec2 place, uint32_t color) const {
    const Box cell = LocalBounds();
    return {Object().World().Point(cell.min + place * cell.Size()), _plain->uv.Center(), color, 0};
}

Vec2 PuzzlePieceView::PictureAt(Vec2 place) const {
    const Vec2 cell{static_cast<float>(_piece % _cut.columns), static_cast<float>(_piece / _cut.columns)};
    const Vec2 share = (cell + Vec2{place.x, 1 - place.y}) *
                       Vec2{1 / static_cast<float>(_cut.columns), 1 / static_cast<float>(_cut.rows)};
    return _picture->uv.min + share * _picture->uv.Size();
}

void PuzzlePieceView::Draw(DrawList& list, Color color) {
    if (!_plain || !list.Sees(Object().World(), LocalBounds())) return;
    const uint32_t tint = PackColor(_isHeld ? color : color * _disabledCollectibleColor);
    const bool showsPicture = _isHeld && _picture;
    const Texture& texture = showsPicture ? *_picture->texture : *_plain->texture;
    Vertex* corner = list.AddQuads(texture, static_cast<int>(_triangles.size() / 3)).data();
    for (size_t i = 0; i < _triangles.size(); i += 3, corner += 4) {
        for (size_t j = 0; j < 3; ++j) {
            const Vec2 place = _outline.points[_triangles[i + j]];
            corner[j] = VertexAt(place, tint);
            if (showsPicture) corner[j].uv = PictureAt(place);
        }
        corner[3] = corner[2];
    }
    DrawOutline(list, color);
}

/// A line that fades to both sides, which also makes the edge smooth.
void PuzzlePieceView::DrawOutline(DrawList& list, Color color) const {
    const std::vector<Vec2>& points = _outline.points;
    const size_t count = points.size();
    const Vec2 size = LocalBounds().Size();
    const auto normal = [&](size_t i) {
        const Vec2 way = (points[(i + 1) % count] - points[(i + count - 1) % count]) * size;
        const float length = std::max(way.Length(), 1e-4f);
        return Vec2{way.y / length * _outlineWidth / size.x, -way.x / length * _outlineWidth / size.y};
    };
    Vertex* corner = list.AddQuads(*_plain->texture, static_cast<int>(2 * count)).data();
    int side = JigsawCut::Left;
    for (size_t i = count; i-- > 0;) {
        const size_t next = (i + 1) % count;
        const uint32_t tint = PackColor(color * _outlineColors[static_cast<size_t>(side)]);
        for (const float reach : {1.0f, -1.0f}) {
            corner[0] = VertexAt(points[i], tint);
            corner[1] = VertexAt(points[next], tint);
            corner[2] = VertexAt(points[next] + normal(next) * reach, 0);
            corner[3] = VertexAt(points[i] + normal(i) * reach, 0);
            corner += 4;
        }
        if (i == _outline.sides[static_cast<size_t>(side)]) --side;
    }
}

}  // namespace vantrel
