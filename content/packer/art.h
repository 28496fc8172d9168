#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/class.hpp>

namespace vantrel {

/// The largest width and height of a picture: phones take textures of 2048 pixels, and this leaves room for
/// the edge.
inline constexpr int MaxArtSize = 2040;

/// A drawn picture on its way into an atlas: premultiplied RGBA, empty borders cut off.
struct Art {
    static constexpr bool hasUnsavedFields = true;
    int width = 0, height = 0;   ///< in pixels
    std::vector<float> size;     ///< as it was drawn, in canvas units
    std::vector<float> visible;  ///< the part that is left, 0 to 1: left, bottom, right, top
    std::vector<float> border;   ///< of a picture that stretches; then nothing is cut off
    std::string pixels;
};
BOOST_DESCRIBE_STRUCT(Art, (), (width, height, size, visible, border))

/// Draws a text of SVG. Throws with a sentence when the drawing is broken. Its root element may carry
/// `data-border` and `data-scale`.
Art DrawSvg(std::string_view svg);

/// Draws the coloured glyphs of the installed emoji font, each as large as fits 128 units.
class GlyphArtist {
public:
    explicit GlyphArtist(const std::filesystem::path& font);
    ~GlyphArtist();
    Art Draw(std::string_view characters) const;

private:
    struct Face;
    std::unique_ptr<Face> _face;
};

/// Cuts off what is empty around a picture of this size.
Art Trim(int width, int height, std::string pixels, std::vector<float> size);

}  // namespace vantrel
