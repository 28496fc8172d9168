#include "engine/render/picture.h"

#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <memory>

#include "engine/base/log.h"

namespace vantrel {

Color Picture::At(int x, int y) const {
    const uint8_t* pixel = &pixels[static_cast<size_t>(y * size.x + x) * 4];
    const auto part = [pixel](int i) { return static_cast<float>(pixel[i]) / 255; };
    return {part(0), part(1), part(2), part(3)};
}

static png_image HeadOf(const Picture& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<uint32_t>(picture.size.x);
    image.height = static_cast<uint32_t>(picture.size.y);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    return image;
}

std::string EncodePng(const Picture& picture) {
    png_image image = HeadOf(picture);
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, picture.pixels.data(), 0, nullptr))
        return {};
    file.resize(size);
    return file;
}

constexpr uint32_t largest = 1024;

static std::optional<Picture> DecodeJpeg(std::string_view file) {
    const std::unique_ptr<void, decltype(&tjDestroy)> decoder(tjInitDecompress(), &tjDestroy);
    const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
    int width = 0, height = 0, sampling = 0, colours = 0;
    if (tjDecompressHeader3(decoder.get(), bytes, file.size(), &width, &height, &sampling, &colours) != 0 ||
        width < 1 || height < 1 || std::max(width, height) > static_cast<int>(largest))
        return std::nullopt;
    Picture picture{{width, height}, std::vector<uint8_t>(static_cast<size_t>(width * height) * 4)};
    // A small file can repeat a pass over the whole picture for so long that the game would stand still.
    if (tjDecompress2(decoder.get(), bytes, file.size(), picture.pixels.data(), width, 0, height, TJPF_RGBA,
                      TJFLAG_LIMITSCANS) != 0)
        return std::nullopt;
    return picture;
}

std::optional<Picture> DecodePicture(std::string_view file) {
    if (file.starts_with("\xff\xd8")) return DecodeJpeg(file);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return std::nullopt;
    Picture picture;
    image.format = PNG_FORMAT_RGBA;
    if (image.width <= largest && image.height <= largest) {
        picture.size = {static_cast<int>(image.width), static_cast<int>(image.height)};
        picture.pixels.resize(PNG_IMAGE_SIZE(image));
        if (png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) return picture;
    }
    png_image_free(&image);
    return std::nullopt;
}

bool WritePng(const std::filesystem::path& file, const Picture& picture) {
    std::error_code error;
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path(), error);
    png_image image = HeadOf(picture);
    if (png_image_write_to_file(&image, file.c_str(), 0, picture.pixels.data(), 0, nullptr)) return true;
    LogError("can't write the picture " + file.string() + ": " + image.message);
    return false;
}

}  // namespace vantrel
