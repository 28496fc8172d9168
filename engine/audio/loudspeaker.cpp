#include "engine/audio/loudspeaker.h"

#include <fcntl.h>
#include <SDL.h>
#include <unistd.h>

#include <algorithm>

namespace vantrel {

Loudspeaker::Loudspeaker(int sampleRate, Fill fill) : _sampleRate(sampleRate), _fill(std::move(fill)) {
    Connect();
}

Loudspeaker::~Loudspeaker() { Disconnect(); }

void Loudspeaker::Connect() {
    // Where there is no sound card, the libraries below fill the console with complaints.
    const int console = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    if (console >= 0 && nowhere >= 0) dup2(nowhere, STDERR_FILENO);
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        SDL_AudioSpec wanted{};
        wanted.freq = _sampleRate;
        wanted.format = AUDIO_S16SYS;
        wanted.channels = 2;
        wanted.samples = 2048;  // with less, a busy computer crackles
        wanted.userdata = this;
        wanted.callback = [](void* self, uint8_t* bytes, int size) {
            static_cast<Loudspeaker*>(self)->_fill(
                {reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(size) / 2});
        };
        _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (!_device) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (console >= 0) dup2(console, STDERR_FILENO);
    close(console);
    close(nowhere);
    if (_device) SDL_PauseAudioDevice(_device, _isPaused);
}

void Loudspeaker::Disconnect() {
    if (!_device) return;
    SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);  // only then is a new server looked for
    _device = 0;
}

void Loudspeaker::Step(float seconds) {
    if (_device) {
        if (SDL_GetAudioDeviceStatus(_device) == SDL_AUDIO_STOPPED) Disconnect();
        _sinceSearch = 0;
        _wait = FirstWait;
    } else if ((_sinceSearch += seconds) >= _wait) {
        _sinceSearch = 0;
        _wait = std::min(2 * _wait, LongestWait);  // each search may cost a frame
        Connect();
    }
}

void Loudspeaker::SetPaused(bool isPaused) {
    _isPaused = isPaused;
    if (_device) SDL_PauseAudioDevice(_device, isPaused);
}

}  // namespace vantrel
