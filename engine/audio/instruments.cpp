#include "engine/audio/instruments.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "engine/base/random.h"

namespace vantrel {

namespace {

constexpr float Tau = 6.2831853f;

struct Note {
    float frequency, seconds, force;
    std::vector<float> samples;

    void Room(float length) { samples.assign(static_cast<size_t>(length * SampleRate), 0); }
    static float Time(size_t i) { return static_cast<float>(i) / SampleRate; }

    /// A sine that starts at once and dies away.
    void Ring(float pitch, float volume, float halfLife) {
        const float decay = std::exp2(-1.0f / (halfLife * SampleRate));
        float level = volume * force;
        for (size_t i = 0; i < samples.size(); ++i, level *= decay) {
            samples[i] += std::sin(Tau * frequency * pitch * Time(i)) * level;
        }
    }
    /// Noise through a band that moves from one frequency to another.
    void Breath(float from, float to, float width, const std::function<float(float)>& volume) {
        Random random(7);
        float low = 0, band = 0;
        const float length = Time(samples.size());
        for (size_t i = 0; i < samples.size(); ++i) {
            const float share = Time(i) / length;
            const float tune = 2 * std::sin(Tau / 2 * std::min(from * std::pow(to / from, share), 10000.0f) / SampleRate);
            const float high = random.Range(-1.0f, 1.0f) - low - width * band;
            band += tune * high;
            low += tune * band;
            samples[i] += band * volume(share) * force;
        }
    }
    /// No click at either end.
    void Soften(float attack, float release) {
        const size_t in = static_cast<size_t>(attack * SampleRate), out = static_cast<size_t>(release * SampleRate);
        for (size_t i = 0; i < std::min(in, samples.size()); ++i) samples[i] *= static_cast<float>(i) / static_cast<float>(in);
        for (size_t i = 0; i < std::min(out, samples.size()); ++i) {
            samples[samples.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(out);
        }
    }
};

/// A burst of noise that runs round a loop as long as one wave, and loses its highs on the way.
void Pluck(Note& note, float brightness, float seconds) {
    note.Room(seconds);
    Random random(static_cast<uint64_t>(note.frequency * 10));
    const float period = SampleRate / note.frequency - 0.5f;
    const size_t length = static_cast<size_t>(period);
    const float part = period - static_cast<float>(length);
    std::vector<float> string(length + 1);
    float smooth = 0;
    for (float& sample : string) {
        smooth += (random.Range(-1.0f, 1.0f) - smooth) * brightness;
        sample = smooth;
    }
    const float loss = std::exp2(-1.0f / (0.35f * seconds * note.frequency));
    float last = 0;
    for (size_t i = 0, at = 0; i < note.samples.size(); ++i) {
        const float here = string[at];
        note.samples[i] += here * note.force * 0.9f;
        const float tuned = here * (1 - part) + last * part;
        string[at] = (tuned + last) * 0.5f * loss;
        last = here;
        at = at + 1 == string.size() ? 0 : at + 1;
    }
    note.Soften(0.001f, 0.05f);
}

using Player = void (*)(Note&);

const std::map<std::string, Player>& Players() {
    static const std::map<std::string, Player> players{
        {"koto", [](Note& n) { Pluck(n, 0.55f, 2.2f); }},
        {"harp", [](Note& n) { Pluck(n, 0.25f, 3.0f); }},
        {"marimba",
         [](Note& n) {
             n.Room(0.9f);
             n.Ring(1, 0.75f, 0.11f);
             n.Ring(3.93f, 0.2f, 0.035f);
             n.Ring(9.6f, 0.06f, 0.012f);
             n.Soften(0.0015f, 0.05f);
         }},
        {"block",
         [](Note& n) {
             n.Room(0.25f);
             n.Ring(1, 0.7f, 0.018f);
             n.Ring(2.57f, 0.35f, 0.01f);
             n.Soften(0.0005f, 0.02f);
         }},
        {"clack",  // two tiles of wood and bone
         [](Note& n) {
             n.Room(0.22f);
             n.Ring(1, 0.45f, 0.014f);
             n.Ring(1.83f, 0.4f, 0.009f);
             n.Ring(4.1f, 0.2f, 0.004f);
             n.Breath(n.frequency * 3, n.frequency * 2, 0.6f, [](float t) { return 0.5f * std::exp(-t * 60); });
             n.Soften(0.0003f, 0.02f);
         }},
        {"drop",  // the pitch leaps up as the water closes
         [](Note& n) {
             n.Room(0.45f);
             float phase = 0;
             for (size_t i = 0; i < n.samples.size(); ++i) {
                 const float t = Note::Time(i);
                 phase += Tau * n.frequency * (0.75f + 0.9f * std::min(t * 9, 1.0f)) / SampleRate;
                 n.samples[i] = std::sin(phase) * std::exp(-t * 16) * 0.8f * n.force;
             }
             n.Soften(0.003f, 0.05f);
         }},
        {"bell",
         [](Note& n) {
             n.Room(2.6f);
             n.Ring(1, 0.42f, 0.5f);
             n.Ring(2.0f, 0.2f, 0.32f);
             n.Ring(2.76f, 0.18f, 0.2f);
             n.Ring(5.4f, 0.09f, 0.08f);
             n.Soften(0.002f, 0.3f);
         }},
        {"chime",
         [](Note& n) {
             n.Room(1.6f);
             n.Ring(1, 0.4f, 0.22f);
             n.Ring(2.76f, 0.16f, 0.12f);
             n.Ring(5.4f, 0.07f, 0.05f);
             n.Soften(0.001f, 0.2f);
         }},
        {"flute",
         [](Note& n) {
             n.Room(n.seconds + 0.25f);
             float phase = 0;
             for (size_t i = 0; i < n.samples.size(); ++i) {
                 const float t = Note::Time(i);
                 const float waver = 1 + 0.006f * std::sin(Tau * 5.2f * t) * std::min(t * 2.5f, 1.0f);
                 phase += Tau * n.frequency * waver / SampleRate;
                 n.samples[i] = (std::sin(phase) + 0.22f * std::sin(2 * phase) + 0.07f * std::sin(3 * phase)) * 0.42f * n.force;
             }
             n.Breath(n.frequency * 2, n.frequency * 2, 0.4f, [](float) { return 0.025f; });
             n.Soften(0.07f, 0.25f);
         }},
        {"pad",
         [](Note& n) {
             n.Room(n.seconds + 1.2f);
             for (const float detune : {0.997f, 1.0f, 1.0035f}) {
                 for (int partial = 1; partial <= 4; ++partial) {
                     const float pitch = n.frequency * detune * static_cast<float>(partial);
                     const float volume = 0.13f / static_cast<float>(partial * partial) * n.force;
                     for (size_t i = 0; i < n.samples.size(); ++i) {
                         n.samples[i] += std::sin(Tau * pitch * Note::Time(i) + detune * 90) * volume;
                     }
                 }
             }
             n.Soften(std::min(0.6f, n.seconds * 0.5f), 1.2f);
         }},
        {"wind",
         [](Note& n) {
             n.Room(n.seconds);
             n.Breath(n.frequency, n.frequency * 3, 0.35f,
                      [](float t) { return 0.55f * std::sin(t * Tau / 2) * std::sin(t * Tau / 2); });
         }},
        {"drum",
         [](Note& n) {
             n.Room(0.6f);
             float phase = 0;
             for (size_t i = 0; i < n.samples.size(); ++i) {
                 const float t = Note::Time(i);
                 phase += Tau * n.frequency * (1 + 0.8f * std::exp(-t * 30)) / SampleRate;
                 n.samples[i] = std::sin(phase) * std::exp(-t * 9) * 0.9f * n.force;
             }
             n.Soften(0.002f, 0.1f);
         }},
    };
    return players;
}

}  // namespace

std::vector<float> PlayNote(const std::string& instrument, float frequency, float seconds, float force) {
    const auto player = Players().find(instrument);
    if (player == Players().end()) return {};
    Note note{std::clamp(frequency, 20.0f, 12000.0f), seconds, force, {}};
    player->second(note);
    return std::move(note.samples);
}

}  // namespace vantrel
