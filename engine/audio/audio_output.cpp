#include "engine/audio/audio_output.h"

#include <dlfcn.h>
#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>

namespace vantrel {

static void Ignore(const char*, int, const char*, int, const char*, ...) {}

/// Where there is no sound card, this library fills the console with complaints.
static void SilenceAlsa() {
    void* alsa = dlopen("libasound.so.2", RTLD_LAZY);
    void* setListener = alsa ? dlsym(alsa, "snd_lib_error_set_handler") : nullptr;
    if (setListener) reinterpret_cast<int (*)(decltype(&Ignore))>(setListener)(&Ignore);
}

/// Whether there is a sound server without any output, which SDL 2.26 doesn't survive.
static bool LacksOutput() {
    struct SampleFormat {
        int samples = 3;  // PA_SAMPLE_S16LE
        uint32_t rate = 44100;
        uint8_t channels = 2;
    } format;
    constexpr int playback = 1, noEntity = 5;
    using Open = void* (*)(const char*, const char*, int, const char*, const char*, const SampleFormat*,
                           const void*, const void*, int*);
    using Free = void (*)(void*);
    void* pulse = dlopen("libpulse-simple.so.0", RTLD_LAZY);
    const auto open = reinterpret_cast<Open>(pulse ? dlsym(pulse, "pa_simple_new") : nullptr);
    if (!open) return false;
    int error = 0;
    void* stream = open(nullptr, "Vantrel", playback, nullptr, "Vantrel", &format, nullptr, nullptr, &error);
    if (stream) reinterpret_cast<Free>(dlsym(pulse, "pa_simple_free"))(stream);
    return !stream && error == noEntity;
}

/// The stream to the sound server. It outlives the output while the server blocks its thread in a call.
class AudioOutput::Stream {
    using Time = std::chrono::steady_clock;
    using seconds = std::chrono::seconds;

public:
    Stream(int sampleRate, Fill fill) : _sampleRate(sampleRate), _fill(std::move(fill)) {}

    /// Looks for a device and plays on it, until the stream is closed.
    void Serve() {
        // The library serves one at a time, and an earlier one may still be held.
        static std::mutex turn;
        const std::lock_guard guard(turn);
        SilenceAlsa();
        constexpr seconds firstWait(3), longestWait(30);
        seconds wait = firstWait;
        do {
            if (const uint32_t device = Open()) {
                while (Rest(seconds(1)) && SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_STOPPED) {
                }
                SDL_CloseAudioDevice(device);
                SDL_AudioQuit();  // only then is a new server looked for
                wait = firstWait;
            }
        } while (Rest(std::exchange(wait, std::min(2 * wait, longestWait))));
        SDL_TLSCleanup();  // which SDL only does for its own threads
    }

    /// From now on nothing is filled, and the thread ends as soon as it can.
    void Close() {
        {
            const std::lock_guard guard(_filling);
            _fill = nullptr;
        }
        const std::lock_guard guard(_lock);
        _isClosed = true;
        _news.notify_all();
    }

    bool IsPlaying() const { return Time::now().time_since_epoch() - _lastFill.load() < seconds(2); }

    std::atomic<bool> isPaused = false;

private:
    /// 0 when there is none.
    uint32_t Open() {
        // Not as SDL's subsystem: the main thread may begin or end others right now, and nothing guards their
        // number.
        if (LacksOutput() || SDL_AudioInit(nullptr) != 0) return 0;
        SDL_AudioSpec wanted{};
        wanted.freq = _sampleRate;
        wanted.format = AUDIO_S16SYS;
        wanted.channels = 2;
        wanted.samples = 2048;  // with less, a busy computer crackles
        wanted.userdata = this;
        wanted.callback = [](void* self, uint8_t* bytes, int size) {
            static_cast<Stream*>(self)->Play(
                {reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(size) / 2});
        };
        const uint32_t device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (device)
            SDL_PauseAudioDevice(device, 0);
        else
            SDL_AudioQuit();
        return device;
    }

    void Play(std::span<int16_t> samples) {
        std::ranges::fill(samples, int16_t{});
        _lastFill = Time::now().time_since_epoch();
        const std::lock_guard guard(_filling);
        const bool isHeard = !isPaused, wasHeard = std::exchange(_wasHeard, isHeard);
        if (!_fill || (!isHeard && !wasHeard)) return;
        _fill(samples);
        if (isHeard != wasHeard) Fade(samples, isHeard);
    }

    /// Lets the sound swell or die away, since it would tick if it began or broke off in the middle.
    static void Fade(std::span<int16_t> samples, bool isIn) {
        const float step = 1 / static_cast<float>(samples.size());
        for (size_t i = 0; i < samples.size(); ++i) {
            const float share = static_cast<float>(i) * step;
            samples[i] = static_cast<int16_t>(static_cast<float>(samples[i]) * (isIn ? share : 1 - share));
        }
    }

    /// False once the stream is closed.
    bool Rest(seconds time) {
        std::unique_lock guard(_lock);
        return !_news.wait_for(guard, time, [this] { return _isClosed; });
    }

    const int _sampleRate;
    std::mutex _filling, _lock;
    Fill _fill;
    std::atomic<Time::duration> _lastFill{};
    std::condition_variable _news;
    bool _isClosed = false, _wasHeard = false;
};

AudioOutput::AudioOutput(int sampleRate, Fill fill)
    : _stream(std::make_shared<Stream>(sampleRate, std::move(fill))) {
    SDL_InitSubSystem(SDL_INIT_EVENTS);  // the library tells of new devices there
    std::packaged_task<void()> serve([stream = _stream] { stream->Serve(); });
    _end = serve.get_future();
    std::thread(std::move(serve)).detach();
}

AudioOutput::~AudioOutput() {
    _stream->Close();
    if (_end.wait_for(std::chrono::seconds(1)) == std::future_status::ready)
        SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

bool AudioOutput::IsPlaying() const { return _stream->IsPlaying(); }

void AudioOutput::SetPaused(bool isPaused) { _stream->isPaused = isPaused; }

}  // namespace vantrel
