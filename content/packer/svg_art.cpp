#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "content/packer/art.h"

namespace vantrel {

namespace {

/// The numbers of an attribute of the root element.
std::vector<float> Numbers(std::string_view svg, std::string_view attribute) {
    const size_t rootStart = svg.find("<svg");
    const std::string_view root = svg.substr(rootStart, svg.find('>', rootStart) - rootStart);
    const size_t start = root.find(std::string(attribute) + "=\"");
    if (start == std::string_view::npos) return {};
    std::string_view text = root.substr(start + attribute.size() + 2);
    text = text.substr(0, text.find('"'));
    std::vector<float> numbers;
    while (!text.empty()) {
        float number = 0;
        const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (failure != std::errc())
            throw std::runtime_error(std::string(attribute) + " is not a list of numbers");
        numbers.push_back(number);
        text.remove_prefix(static_cast<size_t>(end - text.data()));
        text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    }
    return numbers;
}

}  // namespace

Art DrawSvg(std::string_view svg) {
    if (svg.find("<svg") == std::string_view::npos) throw std::runtime_error("there is no <svg> in it");
    GError* error = nullptr;
    const std::unique_ptr<RsvgHandle, void (*)(gpointer)> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error),
        g_object_unref);
    const auto check = [&](bool isGood) {
        if (isGood) return;
        const std::string why = error ? error->message : "the drawing is broken";
        g_clear_error(&error);
        throw std::runtime_error(why);
    };
    check(handle != nullptr);
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &width, &height)) {
        throw std::runtime_error("the drawing needs a width and a height");
    }
    const std::vector<float> scales = Numbers(svg, "data-scale"), border = Numbers(svg, "data-border");
    if (!border.empty() && border.size() != 4) throw std::runtime_error("data-border needs four numbers");
    const double scale = scales.empty() ? 1 : scales[0];
    if (width * scale > MaxArtSize || height * scale > MaxArtSize) {
        throw std::runtime_error("the drawing is larger than " + std::to_string(MaxArtSize) +
                                 " pixels and needs a smaller data-scale");
    }
    const int pixelWidth = static_cast<int>(std::ceil(width * scale)),
              pixelHeight = static_cast<int>(std::ceil(height * scale));

    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, pixelWidth, pixelHeight);
    cairo_t* context = cairo_create(surface);
    const RsvgRectangle viewport{0, 0, width * scale, height * scale};
    const bool isDrawn = rsvg_handle_render_document(handle.get(), context, &viewport, &error);
    cairo_destroy(context);
    cairo_surface_flush(surface);
    std::string pixels;
    pixels.reserve(static_cast<size_t>(pixelWidth) * static_cast<size_t>(pixelHeight) * 4);
    const uint8_t* data = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; isDrawn && y < pixelHeight; ++y) {
        for (const uint8_t* p = data + y * stride; p < data + y * stride + pixelWidth * 4; p += 4) {
            for (const int channel : {2, 1, 0, 3})
                pixels += static_cast<char>(p[channel]);  // cairo has blue first
        }
    }
    cairo_surface_destroy(surface);
    check(isDrawn);

    const std::vector<float> size{static_cast<float>(width), static_cast<float>(height)};
    if (border.empty()) return Trim(pixelWidth, pixelHeight, std::move(pixels), size);
    return {pixelWidth, pixelHeight, size, {0, 0, 1, 1}, border, std::move(pixels)};
}

Art Trim(int width, int height, std::string pixels, std::vector<float> size) {
    int left = width, right = 0, top = height, bottom = 0;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (pixels[static_cast<size_t>(y * width + x) * 4 + 3] == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
        }
    }
    if (left >= right) throw std::runtime_error("the drawing is empty");
    Art art{right - left, bottom - top, std::move(size), {}, {}, {}};
    for (int y = top; y < bottom; ++y) {
        art.pixels.append(pixels, static_cast<size_t>(y * width + left) * 4,
                          static_cast<size_t>(art.width) * 4);
    }
    const auto share = [](int part, int whole) {
        return static_cast<float>(part) / static_cast<float>(whole);
    };
    art.visible = {share(left, width), 1 - share(bottom, height), share(right, width),
                   1 - share(top, height)};
    return art;
}

}  // namespace vantrel
