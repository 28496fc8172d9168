#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/math.h"
#include "engine/render/texture.h"

namespace vantrel {

struct VideoFacts {
    Vec2i size;
    int frames = 0;
    float framesPerSecond = 1;
    bool hasSound = false;  ///< which an `AudioClip` of the same file plays

    float Length() const { return static_cast<float>(frames) / framesPerSecond; }
};

/// Decodes the pictures of an Ogg Theora video out of memory, in any order. The bytes may come from anywhere:
/// what is no single video of a sensible size is not opened, and what is damaged shows as it can.
class VideoReader {
public:
    static constexpr int MostFrames = 1 << 18;

    /// Keeps what it needs of the file.
    explicit VideoReader(std::string_view file);
    ~VideoReader();

    bool IsOpen() const { return _file != nullptr; }
    const VideoFacts& Facts() const { return _facts; }

    /// A far way takes long, since most pictures only tell what has changed: false when it was no longer
    /// wanted before the end.
    bool GoTo(int frame, const std::atomic<bool>& isUnwanted);
    /// The part of the present picture from `corner` on that is `part` large, made as small as `size`.
    std::string Pixels(Vec2i corner, Vec2i part, Vec2i size, PixelFormat format) const;

private:
    struct File;

    std::unique_ptr<File> _file;
    VideoFacts _facts;
};

}  // namespace vantrel
