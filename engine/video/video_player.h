#pragma once

#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/render/sprite.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"
#include "engine/video/video_reader.h"

namespace vantrel {

class AudioSource;
class Image;

/// What becomes of a video whose shape is another one than that of its place: it leaves some of the place
/// empty, loses what lies outside, or is stretched.
enum class VideoAspectRatio { FitInside, FitOutside, Stretch };
BOOST_DESCRIBE_ENUM(VideoAspectRatio, FitInside, FitOutside, Stretch)

struct VideoQuality {
    Vec2i size{1280, 720};  ///< the shape of its place, and the most pixels that it gets
    PixelFormat format = PixelFormat::Rgb565;
    VideoAspectRatio aspectRatio = VideoAspectRatio::FitOutside;
};

/// Plays one video on an image, once, from when it is loaded.
///
/// Another thread fetches and decodes it, one picture ahead, and no frame of the game waits for that: on a
/// slow device some pictures are left out.
class VideoPlayer : public Component {
public:
    VideoPlayer();
    ~VideoPlayer() override;

    /// Chooses the image. It keeps its own picture until the video's first one is there, and is empty after
    /// `Close`.
    void ShowOn(Image& image, const VideoQuality& quality);
    /// Chooses where it is heard. Without a source it is silent.
    void SetSound(std::shared_ptr<AudioSource> sound) { _sound = std::move(sound); }
    /// Begins to load. The video plays while it comes from there.
    void Load(std::string address);
    /// Says that there is nothing to load. The player reports that as soon as it should play.
    void Fail(std::string report) { _fault = std::move(report); }
    void Close();

    Event<> OnSeekCompleted;
    Event<> OnLoopPointReached;  ///< it has come to its end, and would begin anew with `Play`
    Event<const std::string&> OnError;

    bool IsPlaying() const { return _state == State::Playing; }
    bool IsPaused() const { return _state == State::Paused; }
    void Play() { _state = State::Playing; }
    void Pause() { _state = State::Paused; }
    /// Stops the video. The next `Play` begins at the start.
    void Stop();

    float Length() const { return _facts.Length(); }  ///< in seconds; 0 before it is loaded
    float Time() const { return _time; }
    void SetTime(float seconds);

    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override { Close(); }

private:
    enum class State { Idle, Playing, Paused };
    struct Work;

    bool IsMoving() const { return IsPlaying() && !_isWaiting; }
    int FrameAt(float time) const;
    void GoOn();
    void Show();
    void Hear();

    Ref<Image> _image;
    VideoQuality _quality;
    std::shared_ptr<AudioSource> _sound;
    std::unique_ptr<Work> _work;
    VideoFacts _facts;
    std::string _fault;

    State _state = State::Playing;
    float _time = 0;
    bool _isWaiting = true;  ///< for the picture that belongs to `_time`, before which time stands still
    bool _isSeeking = false, _isHeard = false;
    int _shown = -1;

    std::string _pixels;
    std::unique_ptr<Texture> _texture;
    Sprite _picture;

    BOOST_DESCRIBE_CLASS(VideoPlayer, (Component), (), (), ())
};

}  // namespace vantrel
