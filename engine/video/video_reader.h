#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "engine/base/math.h"
#include "engine/render/texture.h"

namespace vantrel {

class LiveSound;

struct VideoFacts {
    Vec2i size;
    int frames = 0;  ///< a guess until the end of a video that does not tell its length
    float framesPerSecond = 1;

    float Length() const { return static_cast<float>(frames) / framesPerSecond; }
};

/// Reads a video from its address while it comes, picture after picture or from any place on, and its sound
/// along with them. MP4, WebM and Ogg are read.
///
/// Each call may wait for the network, so this is for a thread of its own. The bytes may come from anywhere:
/// what is no video of a sensible size is not opened, and what is damaged shows as it can.
class VideoReader {
public:
    static constexpr int MostFrames = 1 << 20;

    /// Opens a video. As soon as `isCancelled` is set, whatever this waits for ends early.
    VideoReader(const std::string& address, const std::atomic<bool>& isCancelled);
    ~VideoReader();

    bool IsOpen() const { return _fault.empty(); }
    const std::string& Fault() const { return _fault; }
    const VideoFacts& Facts() const { return _facts; }
    /// The sound, a second ahead of the pictures; none for a silent video.
    const std::shared_ptr<LiveSound>& Sound() const { return _sound; }

    /// Goes to a picture. A far way takes long, since most pictures only tell what has changed: false when it
    /// was no longer wanted before the end, or when the connection has broken, which is a fault.
    bool GoTo(int frame);
    /// The pixels of the part of the present picture that begins at `corner` and is `part` large, made as
    /// small as `size`.
    std::string Pixels(Vec2i corner, Vec2i part, Vec2i size, PixelFormat format);

private:
    struct File;

    std::string Open();

    const std::string _address;
    const std::atomic<bool>& _isCancelled;
    std::unique_ptr<File> _file;
    std::shared_ptr<LiveSound> _sound;
    VideoFacts _facts;
    std::string _fault;
};

}  // namespace vantrel
