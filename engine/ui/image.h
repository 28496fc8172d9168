#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/drawable.h"
#include "engine/render/sprite.h"
#include "engine/scene/links.h"

namespace vantrel {

enum class ImageType : uint8_t { Simple = 0, Sliced = 1, Filled = 3 };
enum class FillMethod : uint8_t { Horizontal, Vertical, Radial };
BOOST_DESCRIBE_ENUM(ImageType, Simple, Sliced, Filled)
BOOST_DESCRIBE_ENUM(FillMethod, Horizontal, Vertical, Radial)

/// A picture that fills its object's rectangle.
///
/// A sprite with borders is sliced: its corners keep their shape, and in a rectangle lower than the picture
/// the whole frame becomes finer, so that one drawing serves buttons of all sizes. A sliced image that is
/// filled only in part ends in a whole border, as the liquid in a glass tube does.
class Image : public Drawable {
public:
    const Sprite* GetSprite() const { return _sprite; }
    void SetSprite(const Sprite* sprite) { _sprite = sprite; }
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount) { _fillAmount = amount; }

    Vec2 PreferredSize() override { return _sprite ? _sprite->size : Vec2{}; }
    Box LocalBounds() const override;
    void Draw(DrawList& list, Color color) override;

protected:
    /// A point of the picture, from (0, 0) at its lower left corner to (1, 1), when the picture lies in
    /// `place`.
    Vertex VertexAt(const Box& place, Vec2 point, uint32_t color) const;

private:
    void DrawSliced(DrawList& list, Box place, uint32_t color, bool isHollow) const;
    void DrawFilled(DrawList& list, const Box& place, uint32_t color) const;
    void DrawRadial(DrawList& list, const Box& place, uint32_t color) const;

    const Sprite* _sprite = nullptr;
    ImageType _type = ImageType::Sliced;
    FillMethod _fillMethod = FillMethod::Horizontal;
    float _fillAmount = 1;
    bool _fillFromEnd = false;  ///< from the right, from above, or anticlockwise
    bool _keepAspect = false;
    bool _isHollow = false;  ///< sliced, without its middle part, which something else covers. While it
                             ///< fades, and the other with it, both are seen whole

    BOOST_DESCRIBE_CLASS(Image, (Drawable), (), (),
                         (_sprite, _type, _fillMethod, _fillAmount, _fillFromEnd, _keepAspect, _isHollow))
};

}  // namespace vantrel
