#include "content/packer/drawn_video.h"

#include <cairo.h>

#include <cmath>
#include <memory>
#include <numbers>
#include <stdexcept>

#include "content/packer/art.h"
#include "engine/audio/score.h"
#include "engine/records/json.h"
#include "engine/video/video_writer.h"

namespace vantrel {

namespace {

using Surface = std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)>;
using Context = std::unique_ptr<cairo_t, void (*)(cairo_t*)>;

/// Exchanges red and blue, which cairo has the other way round.
void CopyPixels(const uint8_t* from, uint8_t* to, int count) {
    for (int i = 0; i < count * 4; i += 4) {
        for (const int part : {0, 1, 2, 3}) to[i + part] = from[i + (part == 3 ? 3 : 2 - part)];
    }
}

Surface NewSurface(int width, int height) {
    return {cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy};
}

uint8_t* Row(const Surface& surface, int y) {
    return cairo_image_surface_get_data(surface.get()) + y * cairo_image_surface_get_stride(surface.get());
}

/// One layer, drawn once in its size and then only moved.
class Actor {
public:
    Actor(const VideoLayer& layer, const DrawnVideo& video, std::string_view svg)
        : _layer(layer), _video(video) {
        const Art art = DrawSvg(svg);
        const Surface drawing = NewSurface(art.width, art.height);
        for (int y = 0; y < art.height; ++y) {
            CopyPixels(reinterpret_cast<const uint8_t*>(art.pixels.data()) + ptrdiff_t{4} * y * art.width,
                       Row(drawing, y), art.width);
        }
        cairo_surface_mark_dirty(drawing.get());

        if (layer.size == Vec2{}) _size = {art.size[0], art.size[1]};
        if (_size.x < 1 || _size.y < 1 || _size.x > MaxArtSize || _size.y > MaxArtSize)
            throw std::runtime_error("a layer is too large or too small: " + layer.art);
        _picture = NewSurface(static_cast<int>(std::ceil(_size.x)), static_cast<int>(std::ceil(_size.y)));
        const Context context(cairo_create(_picture.get()), cairo_destroy);
        // The art holds only the part of the drawing that has colour.
        const Vec2 visible{art.visible[2] - art.visible[0], art.visible[3] - art.visible[1]};
        cairo_translate(context.get(), art.visible[0] * _size.x, (1 - art.visible[3]) * _size.y);
        cairo_scale(context.get(), visible.x * _size.x / static_cast<float>(art.width),
                    visible.y * _size.y / static_cast<float>(art.height));
        cairo_set_source_surface(context.get(), drawing.get(), 0, 0);
        cairo_pattern_set_extend(cairo_get_source(context.get()), CAIRO_EXTEND_PAD);
        cairo_rectangle(context.get(), 0, 0, art.width, art.height);
        cairo_fill(context.get());
    }

    void Draw(cairo_t* context, float time) const {
        for (int copy = 0; copy < _layer.count; ++copy) {
            const Vec2 place = PlaceOf(copy, time);
            const float turn = _layer.turn + _layer.spin * time + 137.5f * static_cast<float>(copy);
            cairo_save(context);
            cairo_translate(context, place.x, place.y);
            cairo_rotate(context, turn * std::numbers::pi / 180);
            cairo_set_source_surface(context, _picture.get(), -_size.x / 2, -_size.y / 2);
            cairo_paint_with_alpha(context, _layer.alpha);
            cairo_restore(context);
        }
    }

private:
    Vec2 PlaceOf(int copy, float time) const {
        const auto number = static_cast<float>(copy);
        const float swing = 2 * std::numbers::pi_v<float> * (time / _layer.swayTime + number * 0.37f);
        Vec2 place = _layer.at + _layer.drift * time + _layer.sway * Vec2{std::sin(swing), std::cos(swing)};
        if (_layer.count == 1) return place;
        // Steps that never repeat spread them evenly; each has a pace of its own.
        const float pace = 0.7f + 0.6f * std::fmod(number * 0.618f, 1.0f);
        place += _layer.drift * time * (pace - 1);
        const Vec2 room =
            Vec2{static_cast<float>(_video.size.x), static_cast<float>(_video.size.y)} + _size * 2;
        const auto wrap = [](float at, float length) { return at - length * std::floor(at / length); };
        return Vec2{wrap(place.x + number * 0.7549f * room.x, room.x),
                    wrap(place.y + number * 0.5698f * room.y, room.y)} -
               _size;
    }

    const VideoLayer& _layer;
    const DrawnVideo& _video;
    Vec2 _size = _layer.size;
    Surface _picture{nullptr, cairo_surface_destroy};
};

void Check(const DrawnVideo& video) {
    const auto isWithin = [](float value, float least, float most) {
        return value >= least && value <= most;
    };
    if (video.size.x < 16 || video.size.y < 16 || video.size.x > 1920 || video.size.y > 1920)
        throw std::runtime_error("the size must lie between 16 and 1920");
    if (!isWithin(video.length, 0.1f, 60) || !isWithin(static_cast<float>(video.framesPerSecond), 1, 60))
        throw std::runtime_error("it may last a minute, with 60 pictures a second");
}

}  // namespace

std::string RenderVideo(const DrawnVideo& video,
                        const std::function<std::string(const std::string& art)>& readArt) {
    Check(video);
    std::string sound, error;
    if (!video.sound.IsNone()) {
        sound = RenderScore(ToJson(video.sound), &error);
        if (sound.empty()) throw std::runtime_error(error);
    }
    std::vector<std::unique_ptr<Actor>> actors;
    for (const VideoLayer& layer : video.layers)
        actors.push_back(std::make_unique<Actor>(layer, video, readArt(layer.art)));

    const Surface surface = NewSurface(video.size.x, video.size.y);
    VideoWriter writer(video.size, video.framesPerSecond);
    Picture picture{video.size, std::vector<uint8_t>(static_cast<size_t>(video.size.x) *
                                                     static_cast<size_t>(video.size.y) * 4)};
    const int frames = static_cast<int>(video.length * static_cast<float>(video.framesPerSecond));
    for (int frame = 0; frame < frames; ++frame) {
        const Context context(cairo_create(surface.get()), cairo_destroy);
        for (const auto& actor : actors)
            actor->Draw(context.get(), static_cast<float>(frame) / static_cast<float>(video.framesPerSecond));
        cairo_surface_flush(surface.get());
        for (int y = 0; y < video.size.y; ++y) {
            CopyPixels(Row(surface, y),
                       &picture.pixels[static_cast<size_t>(y) * static_cast<size_t>(video.size.x) * 4],
                       video.size.x);
        }
        writer.Add(picture);
    }
    return writer.Finish(sound);
}

}  // namespace vantrel
