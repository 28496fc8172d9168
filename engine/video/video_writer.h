#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/picture.h"

namespace vantrel {

/// Encodes pictures as an Ogg Theora video. Equal pictures give equal bytes.
class VideoWriter {
public:
    VideoWriter(Vec2i size, int framesPerSecond);
    ~VideoWriter();

    void Add(const Picture& picture);
    /// The whole file. `sound` is one that `AudioClip` takes, and begins with the first picture.
    std::string Finish(std::string_view sound = {});

private:
    struct Encoder;
    /// A piece of one of the two streams. These lie together as they are heard and seen, or a player would
    /// have to seek to and fro.
    struct Page {
        double time;
        std::string bytes;
    };

    void Write(bool isLast);
    void AddSound(std::string_view sound);

    const Vec2i _size;
    std::unique_ptr<Encoder> _encoder;
    std::vector<Page> _pages;
    int _pictures = 0;
};

}  // namespace vantrel
