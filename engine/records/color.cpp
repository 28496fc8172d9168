#include "engine/records/color.h"

#include <algorithm>
#include <charconv>

namespace vantrel {

bool ColorFromText(Color& color, std::string_view text) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
    uint32_t bits = 0;
    const auto [end, failure] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    if (failure != std::errc() || end != text.data() + text.size()) return false;
    if (text.size() == 7) bits = bits << 8 | 0xff;
    const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
    color = {part(24), part(16), part(8), part(0)};
    return true;
}

std::string ColorToText(Color color) {
    std::string text = "#";
    for (const float part : {color.r, color.g, color.b, color.a}) {
        const int byte = static_cast<int>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f);
        text += "0123456789ABCDEF"[byte >> 4];
        text += "0123456789ABCDEF"[byte & 15];
    }
    if (text.ends_with("FF")) text.resize(7);
    return text;
}

}  // namespace vantrel
