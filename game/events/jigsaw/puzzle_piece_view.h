#pragma once

#include "engine/animation/ease.h"
#include "engine/render/drawable.h"
#include "game/events/jigsaw/jigsaw_cut.h"

namespace vantrel {

struct Sprite;
struct Vertex;

/// A piece of a puzzle on its place: the part of the picture that it shows, or only its shape as long as it
/// is missing. Its rectangle is the cell; tabs reach beyond it.
class PuzzlePieceView : public Drawable {
public:
    void Init(const JigsawCut& cut, int piece);
    /// Sets the picture. Without one the piece is white.
    void SetPicture(const Sprite* picture) { _picture = picture; }
    void SetHeld(bool isHeld) { _isHeld = isHeld; }
    /// Sets the line along each side, in the order of `JigsawCut::Side`.
    void SetOutline(const std::array<Color, 4>& colors) { _outlineColors = colors; }
    /// Lets a piece come that was not there yet, `pace` times as fast as one alone, and gives the seconds
    /// that this takes.
    float DisplayAppearAnimation(float pace, float delay);
    void DisplayDisappearAnimation();

    Box LocalBounds() const override;
    void Draw(DrawList& list, Color color) override;

private:
    Vertex VertexAt(Vec2 place, uint32_t color) const;
    Vec2 PictureAt(Vec2 place) const;
    void DrawOutline(DrawList& list, Color color) const;

    const Sprite* _plain = nullptr;  ///< one colour
    Color _disabledCollectibleColor;
    float _outlineWidth = 5;
    float _appearAlphaDuration = 0.5f, _disappearAlphaDuration = 0.25f;
    Ease _appearAlphaEase = Ease::OutQuad;

    const Sprite* _picture = nullptr;
    JigsawCut _cut;
    int _piece = 0;
    JigsawCut::Outline _outline;
    std::vector<size_t> _triangles;
    std::array<Color, 4> _outlineColors{};
    bool _isHeld = false;

    BOOST_DESCRIBE_CLASS(PuzzlePieceView, (Drawable), (), (),
                         (_plain, _disabledCollectibleColor, _outlineWidth, _appearAlphaDuration,
                          _disappearAlphaDuration, _appearAlphaEase))
};

}  // namespace vantrel
