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
    const std::string extensions = text(GL_EXTENSIONS);
    constexpr GLenum DedicatedKilobytes = 0x9047;
    GLint kilobytes = 0;
    if (extensions.find("GL_NVX_gpu_memory_info") != std::string::npos)
        glGetIntegerv(DedicatedKilobytes, &kilobytes);
    // Every driver of this version of OpenGL ES can read ETC2.
    return {text(GL_VENDOR), true,
            extensions.find("GL_KHR_texture_compression_astc_ldr") != std::string::npos, kilobytes / 1024};
}

}  // namespace vantrel
