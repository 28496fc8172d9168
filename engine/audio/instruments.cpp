#include "engine/audio/instruments.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/base/random.h"

namespace vantrel {

namespace {

constexpr double Tau = 6.283185307179586;

/// A sine wave, by a rotation from sample to sample: as pure after a minute as at its start, and much quicker
/// than asking for every sine.
class Oscillator {
public:
    explicit Oscillator(double frequency, double halfLife = 1e9, double phase = 0)
        : _x(std::cos(phase)), _y(std::sin(phase)) {
        const double angle = Tau * frequency / SampleRate, decay = std::exp2(-1 / (halfLife * SampleRate));
        _turnX = std::cos(angle) * decay;
        _turnY = std::sin(angle) * decay;
    }
    float Next() {
        const double y = _y;
        _y = _x * _turnY + _y * _turnX;
        _x = _x * _turnX - y * _turnY;
        return static_cast<float>(y);
    }

private:
    double _x, _y, _turnX = 1, _turnY = 0;
};

struct Note {
    float frequency, seconds;
    std::vector<float> samples;

    void Resize(float length) { samples.assign(static_cast<size_t>(length * SampleRate), 0); }
    static float Time(size_t i) { return static_cast<float>(i) / SampleRate; }

    /// One partial of a struck body: it sounds at once and loses half its strength in every half-life.
    void Ring(float ratio, float volume, float halfLife) {
        if (frequency * ratio > SampleRate * 0.4f) return;
        Oscillator oscillator(frequency * ratio, halfLife);
        for (float& sample : samples) sample += oscillator.Next() * volume;
    }

    /// Band-pass noise around a pitch that moves from one frequency to another. The volume is asked for each
    /// share of the note.
    template <class Volume>
    void Breathe(float from, float to, float width, Volume volume) {
        Random random(7);
        float low = 0, band = 0, tune = 0;
        const float all = static_cast<float>(samples.size());
        for (size_t i = 0; i < samples.size(); ++i) {
            const float share = static_cast<float>(i) / all;
            if (i % 32 == 0) {
                const float centre = std::min(from * std::pow(to / from, share), 7000.0f);
                tune = 2 * static_cast<float>(std::sin(Tau / 2 * centre / SampleRate));
            }
            const float high = random.Range(-1.0f, 1.0f) - low - width * band;
            band += tune * high;
            low += tune * band;
            samples[i] += band * volume(share);
        }
    }

    /// Fades the note in and out, so that it does not click at either end.
    void ApplyEnvelope(float attack, float release) {
        const size_t in = std::min(static_cast<size_t>(attack * SampleRate), samples.size());
        const size_t out = std::min(static_cast<size_t>(release * SampleRate), samples.size());
        for (size_t i = 0; i < in; ++i) samples[i] *= static_cast<float>(i) / static_cast<float>(in);
        for (size_t i = 0; i < out; ++i) {
            const float left = static_cast<float>(i) / static_cast<float>(out);
            samples[samples.size() - 1 - i] *= left * left;
        }
    }
};

/// A Karplus-Strong string: a delay line as long as one period. It starts in the shape in which the finger
/// leaves it, with some of the finger's noise, and a low-pass filter dulls it on every round.
void Pluck(Note& note, float place, float noise, float dullness, float halfLife, float length) {
    note.Resize(length);
    // The filters below delay it too; what is left over of a sample is the all-pass filter's share.
    const float period = SampleRate / note.frequency - dullness;
    const size_t size = static_cast<size_t>(period - 0.3f);
    const float rest = period - static_cast<float>(size), pass = (1 - rest) / (1 + rest);

    std::vector<float> string(size);
    Random random(static_cast<uint64_t>(note.frequency * 10));
    float sum = 0, rough = 0;
    for (size_t i = 0; i < size; ++i) {
        const float at = static_cast<float>(i) / static_cast<float>(size);
        rough += (random.Range(-1.0f, 1.0f) - rough) * 0.3f;
        string[i] = (at < place ? at / place : (1 - at) / (1 - place)) + rough * noise;
        sum += string[i];
    }
    for (float& part : string) part -= sum / static_cast<float>(size);

    const float loss = std::exp2(-1 / (halfLife * note.frequency));
    float last = string.back(), passedIn = last, passedOut = last;
    for (size_t i = 0, at = 0; i < note.samples.size(); ++i, at = at + 1 == size ? 0 : at + 1) {
        const float here = string[at];
        note.samples[i] = here;
        const float dulled = (here * (1 - dullness) + last * dullness) * loss;
        last = here;
        passedOut = pass * (dulled - passedOut) + passedIn;
        passedIn = dulled;
        string[at] = passedOut;
    }
    note.ApplyEnvelope(0.002f, length * 0.3f);
}

using PlayInstrument = void (*)(Note&);

const std::map<std::string, PlayInstrument>& Players() {
    static const std::map<std::string, PlayInstrument> players{
        {"koto", [](Note& n) { Pluck(n, 0.1f, 0.3f, 0.18f, 0.35f, 2.4f); }},
        {"harp", [](Note& n) { Pluck(n, 0.3f, 0.08f, 0.32f, 0.45f, 2.8f); }},
        {"marimba",
         [](Note& n) {
             n.Resize(0.9f);
             n.Ring(1, 0.75f, 0.1f);
             n.Ring(3.93f, 0.16f, 0.03f);
             n.Ring(9.6f, 0.04f, 0.01f);
             n.ApplyEnvelope(0.002f, 0.2f);
         }},
        {"block",
         [](Note& n) {
             n.Resize(0.25f);
             n.Ring(1, 0.7f, 0.018f);
             n.Ring(2.57f, 0.3f, 0.01f);
             n.ApplyEnvelope(0.001f, 0.05f);
         }},
        {"clack",  // two wooden tiles meet
         [](Note& n) {
             n.Resize(0.22f);
             n.Ring(1, 0.5f, 0.014f);
             n.Ring(1.83f, 0.35f, 0.009f);
             n.Ring(4.1f, 0.12f, 0.004f);
             n.Breathe(n.frequency * 3, n.frequency * 2, 0.8f,
                       [](float t) { return 0.3f * std::exp(-t * 60); });
             n.ApplyEnvelope(0.0006f, 0.05f);
         }},
        {"drop",  // the pitch leaps up as the water closes
         [](Note& n) {
             n.Resize(0.45f);
             double phase = 0;
             for (size_t i = 0; i < n.samples.size(); ++i) {
                 const float t = Note::Time(i);
                 phase += Tau * n.frequency * (0.75f + 0.9f * std::min(t * 9, 1.0f)) / SampleRate;
                 n.samples[i] = static_cast<float>(std::sin(phase)) * std::exp(-t * 16) * 0.8f;
             }
             n.ApplyEnvelope(0.003f, 0.15f);
         }},
        {"bell",  // two tones side by side let it sway
         [](Note& n) {
             n.Resize(2.6f);
             n.Ring(1, 0.24f, 0.5f);
             n.Ring(1.0025f, 0.2f, 0.45f);
             n.Ring(2.0f, 0.16f, 0.3f);
             n.Ring(2.76f, 0.1f, 0.18f);
             n.Ring(5.4f, 0.03f, 0.06f);
             n.ApplyEnvelope(0.003f, 0.8f);
         }},
        {"chime",
         [](Note& n) {
             n.Resize(1.6f);
             n.Ring(1, 0.4f, 0.22f);
             n.Ring(2.76f, 0.1f, 0.1f);
             n.Ring(5.4f, 0.03f, 0.04f);
             n.ApplyEnvelope(0.002f, 0.5f);
         }},
        {"flute",  // bamboo: breath comes before the tone, and the tone begins to waver when it is held
         [](Note& n) {
             n.Resize(n.seconds + 0.25f);
             Oscillator waver(5.1);
             double phase = 0;
             for (size_t i = 0; i < n.samples.size(); ++i) {
                 const float t = Note::Time(i);
                 const float sway = waver.Next() * std::clamp(t * 2 - 0.5f, 0.0f, 1.0f);
                 phase = std::fmod(
                     phase + Tau * n.frequency * (1 - 0.02f * std::exp(-t * 25) + 0.005f * sway) / SampleRate,
                     Tau);
                 const float one = static_cast<float>(std::sin(phase)),
                             side = static_cast<float>(std::cos(phase));
                 const float two = 2 * one * side, three = one * (3 - 4 * one * one);
                 n.samples[i] = (one + 0.2f * two + 0.06f * three) * (0.42f + 0.04f * sway);
             }
             const float puff = 0.08f / (n.seconds + 0.25f);
             n.Breathe(n.frequency * 2, n.frequency * 2, 0.5f,
                       [puff](float t) { return 0.015f + 0.06f * std::exp(-t / puff); });
             n.ApplyEnvelope(std::min(0.07f, n.seconds * 0.3f), 0.25f);
         }},
        {"pad",
         [](Note& n) {
             n.Resize(n.seconds + 1.2f);
             for (const float voice : {0.997f, 1.0f, 1.0035f}) {
                 for (int partial = 1; partial <= 4; ++partial) {
                     const float ratio = voice * static_cast<float>(partial);
                     const float volume = 0.13f / static_cast<float>(partial * partial);
                     Oscillator oscillator(n.frequency * ratio, 1e9, ratio * 90);
                     for (float& sample : n.samples) sample += oscillator.Next() * volume;
                 }
             }
             n.ApplyEnvelope(std::min(0.8f, n.seconds * 0.5f), 1.2f);
         }},
        {"wind",
         [](Note& n) {
             n.Resize(n.seconds);
             n.Breathe(n.frequency, n.frequency, 0.6f, [](float t) {
                 const float swell = static_cast<float>(std::sin(t * Tau / 2));
                 return 0.7f * swell * swell;
             });
         }},
        {"drum",
         [](Note& n) {
             n.Resize(0.6f);
             double phase = 0;
             for (size_t i = 0; i < n.samples.size(); ++i) {
                 const float t = Note::Time(i);
                 phase += Tau * n.frequency * (1 + 0.8f * std::exp(-t * 30)) / SampleRate;
                 n.samples[i] = static_cast<float>(std::sin(phase)) * std::exp(-t * 9) * 0.9f;
             }
             n.ApplyEnvelope(0.003f, 0.2f);
         }},
    };
    return players;
}

/// Played faster or slower, a note is higher or lower: it glides while it is held and stays where it arrives.
std::vector<float> Bend(const std::vector<float>& straight, float ratio, float seconds) {
    std::vector<float> bent;
    bent.reserve(straight.size());
    double at = 0;
    while (at + 1 < static_cast<double>(straight.size())) {
        const size_t i = static_cast<size_t>(at);
        const float part = static_cast<float>(at - static_cast<double>(i));
        bent.push_back(straight[i] * (1 - part) + straight[i + 1] * part);
        at += std::pow(ratio, std::min(Note::Time(bent.size()) / seconds, 1.0f));
    }
    return bent;
}

}  // namespace

std::vector<float> PlayNote(const std::string& instrument, float frequency, float bendTo, float seconds) {
    const auto player = Players().find(instrument);
    if (player == Players().end()) return {};
    const float ratio = bendTo / frequency, held = std::max(seconds, 0.01f);
    const float used = std::abs(ratio - 1) < 0.001f ? held : held * (ratio - 1) / std::log(ratio);
    Note note{std::clamp(frequency, 30.0f, 8000.0f), used, {}};
    player->second(note);
    return bendTo == frequency ? std::move(note.samples) : Bend(note.samples, ratio, held);
}

}  // namespace vantrel
