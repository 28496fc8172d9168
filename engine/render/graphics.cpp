#include "engine/render/graphics.h"

#include <GLES3/gl3.h>
#include <SDL.h>

namespace vantrel {

Graphics ReadGraphics() {
    if (!SDL_GL_GetCurrentContext()) return {};
    const auto text = [](GLenum what) {
        const auto* found = reinterpret_cast<const char*>(glGetString(what));
        return std::string(found ? found : "");
    };
    // Whoever speaks this version of the language can read the first of the two.
    return {text(GL_VENDOR), true,
            text(GL_EXTENSIONS).find("GL_KHR_texture_compression_astc_ldr") != std::string::npos};
}

}  // namespace vantrel
