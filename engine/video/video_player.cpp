#include "engine/video/video_player.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <future>
#include <optional>
#include <thread>

#include "engine/audio/audio_clip.h"
#include "engine/audio/live_sound.h"
#include "engine/audio/mixer.h"
#include "engine/base/clock.h"
#include "engine/render/renderer.h"
#include "engine/scene/engine.h"
#include "engine/ui/image.h"

namespace vantrel {

namespace {

using Steady = std::chrono::steady_clock;

/// The part of a video that is seen, and the part of its place that this fills, each from 0 to 1.
struct Fit {
    Box seen{{0, 0}, {1, 1}}, filled{{0, 0}, {1, 1}};

    Fit(Vec2i video, Vec2i place, VideoAspectRatio aspectRatio) {
        if (aspectRatio == VideoAspectRatio::Stretch) return;
        const float wider = static_cast<float>(video.x) * static_cast<float>(place.y) /
                            (static_cast<float>(video.y) * static_cast<float>(place.x));
        const bool isInside = aspectRatio == VideoAspectRatio::FitInside;
        const Vec2 share = (wider > 1) == isInside ? Vec2{1, std::min(wider, 1 / wider)}
                                                   : Vec2{std::min(wider, 1 / wider), 1};
        const Box middle{Vec2{0.5f, 0.5f} - share * 0.5f, Vec2{0.5f, 0.5f} + share * 0.5f};
        (isInside ? filled : seen) = middle;
    }
};

int Share(int whole, float share) { return static_cast<int>(std::lround(static_cast<float>(whole) * share)); }

}  // namespace

/// What the other thread works on, one task at a time. The main thread only touches it between two tasks.
struct VideoPlayer::Work {
    Work(std::string from, const VideoQuality& wanted) : address(std::move(from)), quality(wanted) {}
    ~Work() { isCancelled = true; }

    void Start(const Clock& clock, std::function<void()> run) {
        gameTime = clock.Time();
        start = Steady::now();
        task = std::async(std::launch::async, std::move(run));
    }

    /// Whether the task has ended. Where game time runs ahead of the real time, as with a stepped clock, this
    /// waits for the task instead.
    bool IsDone(const Clock& clock) {
        if (!task.valid()) return true;
        const std::chrono::duration<double> played(clock.Time() - gameTime), passed = Steady::now() - start;
        if (task.wait_for(std::max(played - passed, played.zero())) != std::future_status::ready)
            return false;
        Guard("reading of a video", [this] { task.get(); });
        return true;
    }

    void Open() {
        reader.emplace(address, isCancelled);
        if (!reader->IsOpen()) return;
        if (reader->Sound()) sound = std::make_unique<AudioClip>("video", reader->Sound());
        const Vec2i whole = reader->Facts().size;
        const Box seen = Fit(whole, quality.size, quality.aspectRatio).seen;
        corner = {Share(whole.x, seen.min.x), Share(whole.y, seen.min.y)};
        part = {Share(whole.x, seen.Size().x), Share(whole.y, seen.Size().y)};
        const float smaller = std::min({1.0f, static_cast<float>(quality.size.x) / static_cast<float>(part.x),
                                        static_cast<float>(quality.size.y) / static_cast<float>(part.y)});
        size = {std::max(Share(part.x, smaller), 1), std::max(Share(part.y, smaller), 1)};
    }
    void Draw(int next) {
        if (!reader->GoTo(next)) return;
        pixels = reader->Pixels(corner, part, size, quality.format);
        frame = next;
    }

    const std::string address;
    const VideoQuality quality;
    std::atomic<bool> isCancelled = false;
    std::optional<VideoReader> reader;
    std::unique_ptr<AudioClip> sound;
    Vec2i corner, part, size;  ///< what is seen of each picture, and how large it becomes
    std::string pixels;
    int frame = -1;  ///< which one `pixels` shows; -1 once they are taken

    double gameTime = 0;
    Steady::time_point start;
    std::future<void> task;  ///< the last member: the others must outlive it
};

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::ShowOn(Image& image, const VideoQuality& quality) {
    _image = image;
    _quality = quality;
}

void VideoPlayer::Load(std::string address) {
    _work = std::make_unique<Work>(std::move(address), _quality);
    _work->Start(*Engine().clock, [work = _work.get()] { work->Open(); });
}

void VideoPlayer::Close() {
    if (_sound) _sound->Stop();
    _sound = nullptr;
    // The reader may be blocked in a DNS lookup, which can't be interrupted: another thread waits for it.
    if (_work) std::thread([work = std::move(_work)] {}).detach();
    if (_image && _image->GetSprite() == &_picture) _image->SetSprite(nullptr);
    if (_texture && Engine().renderer) Engine().renderer->Forget(*_texture);
    _texture = nullptr;
}

void VideoPlayer::Stop() {
    _state = State::Idle;
    _time = 0;
    _isWaiting = true;
    _isSeeking = false;
}

void VideoPlayer::SetTime(float seconds) {
    _time = std::clamp(seconds, 0.0f, Length());
    _isWaiting = _isSeeking = true;
}

int VideoPlayer::FrameAt(float time) const {
    return std::clamp(static_cast<int>(time * _facts.framesPerSecond), 0, std::max(_facts.frames - 1, 0));
}

void VideoPlayer::OnUpdate() {
    if (!_fault.empty() && (IsPlaying() || _isSeeking)) {
        Pause();
        _isSeeking = false;
        return OnError.Raise(_fault);
    }
    if (IsMoving()) {
        _time += Engine().clock->Delta();
        Engine().clock->KeepPace();
    }
    Hear();
    if (!_fault.empty() || !_work || !_work->IsDone(*Engine().clock)) return;
    if (!_work->reader || !_work->reader->IsOpen())
        return Fail(_work->reader ? _work->reader->Fault() : "it can't be read");
    // Only now, as the connection may have broken shortly before the end.
    if (IsMoving() && _time >= Length()) {
        Stop();
        Hear();
        return OnLoopPointReached.Raise();
    }
    GoOn();
}

/// The thread has nothing to do: takes what it has made, and gives it the next task.
void VideoPlayer::GoOn() {
    _facts = _work->reader->Facts();  // some tell their length only at the end
    const int due = FrameAt(_time), ready = _work->frame;
    bool hasArrived = false;
    if (ready >= 0 && (!_isWaiting || ready == due)) {
        if (ready > due) return;
        Show();
        _isWaiting = false;
        hasArrived = std::exchange(_isSeeking, false);
    }
    const int next = _isWaiting ? due : std::max(due, _shown + 1);
    if ((IsPlaying() || _isSeeking) && next < _facts.frames)
        _work->Start(*Engine().clock, [work = _work.get(), next] { work->Draw(next); });
    if (hasArrived) OnSeekCompleted.Raise();
}

void VideoPlayer::Show() {
    _shown = std::exchange(_work->frame, -1);
    std::swap(_pixels, _work->pixels);
    if (_texture) {
        ++_texture->version;
        return;
    }
    const Vec2i size = _work->size;
    _texture = std::make_unique<Texture>(size.x, size.y, _quality.format, [this] { return _pixels; });
    _picture = {.name = "video",
                .texture = _texture.get(),
                .uv = {{0, 0}, {1, 1}},
                .size = {static_cast<float>(_quality.size.x), static_cast<float>(_quality.size.y)},
                .visible = Fit(_facts.size, _quality.size, _quality.aspectRatio).filled};
    if (_image) _image->SetSprite(&_picture);
}

void VideoPlayer::Hear() {
    if (_isHeard == IsMoving()) return;
    _isHeard = !_isHeard;
    if (!_sound || !_work->sound) return;
    _isHeard ? _sound->Play(_work->sound.get(), {}, _time) : _sound->Stop();
}

void VideoPlayer::OnDisable() {
    if (_isHeard && _sound) _sound->Stop();
    _isHeard = false;
}

}  // namespace vantrel
