#include "engine/render/picture.h"

#include <png.h>

#include "engine/base/log.h"

namespace vantrel {

Color Picture::At(int x, int y) const {
    const uint8_t* pixel = &pixels[static_cast<size_t>(y * size.x + x) * 4];
    const auto part = [pixel](int i) { return static_cast<float>(pixel[i]) / 255; };
    return {part(0), part(1), part(2), part(3)};
}

bool WritePng(const std::filesystem::path& file, const Picture& picture) {
    std::error_code error;
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path(), error);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<uint32_t>(picture.size.x);
    image.height = static_cast<uint32_t>(picture.size.y);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    if (png_image_write_to_file(&image, file.c_str(), 0, picture.pixels.data(), 0, nullptr)) return true;
    LogError("can't write the picture " + file.string() + ": " + image.message);
    return false;
}

}  // namespace vantrel
