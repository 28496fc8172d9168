#include "engine/audio/live_sound.h"

#include <cmath>
#include <cstdlib>

namespace vantrel {

void LiveSound::Begin(int64_t frame) {
    _samples.clear();
    _first = frame;
    _isComplete = false;
}

void LiveSound::Restart(double seconds) {
    const std::lock_guard lock(_lock);
    Begin(std::llround(seconds * SampleRate()));
}

void LiveSound::Add(double seconds, std::span<const int16_t> samples) {
    const std::lock_guard lock(_lock);
    const int64_t start = std::llround(seconds * SampleRate());
    const int64_t tolerance = SampleRate() / 20, kept = 4 * SampleRate();
    if (std::abs(start - _first - Frames()) > tolerance) Begin(start);
    _samples.insert(_samples.end(), samples.begin(), samples.end());
    // The last seconds are kept, since the mixer reads ahead and goes back to what was heard after a pause.
    if (const int64_t old = Frames() - kept; old > 0) {
        _samples.erase(_samples.begin(), _samples.begin() + old * 2);
        _first += old;
    }
}

void LiveSound::Finish() {
    const std::lock_guard lock(_lock);
    _isComplete = true;
}

double LiveSound::End() const {
    const std::lock_guard lock(_lock);
    return static_cast<double>(_first + Frames()) / SampleRate();
}

size_t LiveSound::Read(std::span<int16_t> buffer) {
    const std::lock_guard lock(_lock);
    int64_t count = static_cast<int64_t>(buffer.size()) / 2;
    const int64_t there = _first + Frames() - _next;
    if (there < count) count = _isComplete && there > 0 ? there : 0;
    for (size_t i = 0; i < static_cast<size_t>(count) * 2; ++i) {
        const int64_t at = (_next - _first) * 2 + static_cast<int64_t>(i);
        buffer[i] = at < 0 ? int16_t{0} : _samples[static_cast<size_t>(at)];
    }
    _next += count;
    return static_cast<size_t>(count);
}

void LiveSound::Seek(float seconds) {
    const std::lock_guard lock(_lock);
    _next = std::llround(static_cast<double>(seconds) * SampleRate());
}

}  // namespace vantrel
