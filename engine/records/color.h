#pragma once

#include "engine/base/math.h"
#include "engine/records/type_of.h"

namespace vantrel {

/// Reads "#RRGGBB" or "#RRGGBBAA". False, and nothing changed, for anything else.
bool ColorFromText(Color& color, std::string_view text);
std::string ColorToText(Color color);

template <>
struct CustomType<Color> {
    static const TextInfo& Get() {
        static constexpr TextInfo info{
            detail::Basics<Color>(TypeKind::Text),
            [](const void* value) { return ColorToText(*static_cast<const Color*>(value)); },
            [](void* value, std::string_view text) {
                return ColorFromText(*static_cast<Color*>(value), text);
            }};
        return info;
    }
};

}  // namespace vantrel
