#include "engine/audio/score.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <map>
#include <stdexcept>
#include <vector>

#include "engine/audio/instruments.h"
#include "engine/audio/vorbis_writer.h"
#include "engine/records/json.h"
#include "engine/records/lined_text.h"

namespace vantrel {

namespace {

constexpr float LongestSeconds = 300;

struct Sides {
    std::vector<float> left, right;
};

/// Reads a text from its front; says what it met when it expected something else.
struct Text {
    std::string_view rest;

    [[noreturn]] void Expected(const std::string& what) const {
        throw std::runtime_error("expected " + what + " at \"" + std::string(rest.substr(0, 12)) + "\"");
    }
    bool Take(char character) {
        if (!rest.starts_with(character)) return false;
        rest.remove_prefix(1);
        return true;
    }
    void SkipSpace() { rest.remove_prefix(std::min(rest.find_first_not_of(" |"), rest.size())); }
    float TakeNumber() {
        float number = 0;
        const auto [end, failure] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
        if (failure != std::errc() || !std::isfinite(number)) Expected("a number");
        rest.remove_prefix(static_cast<size_t>(end - rest.data()));
        return number;
    }
    /// "C#5" to hertz.
    float TakeNote() {
        constexpr std::string_view letters = "C D EF G A B";
        const size_t step = rest.empty() || rest[0] == ' ' ? std::string_view::npos : letters.find(rest[0]);
        if (step == std::string_view::npos) Expected("a note");
        rest.remove_prefix(1);
        float key = static_cast<float>(step);
        if (Take('#')) ++key;
        if (Take('b')) --key;
        key += 12 * (TakeNumber() + 1);
        return 440 * std::exp2((key - 69) / 12);
    }
};

/// Mixes one track into the samples of all.
class Player {
public:
    Player(const Score& score, const ScoreTrack& track, Sides& sides)
        : _score(score), _track(track), _sides(sides), _beat(track.start) {
        if (_beat < 0) throw std::runtime_error("it can't start before the first beat");
        Text scale{score.scale};
        for (scale.SkipSpace(); !scale.rest.empty(); scale.SkipSpace()) _scale.push_back(scale.TakeNote());
        Text notes{track.notes};
        Play(notes, 0);
        if (!notes.rest.empty()) notes.Expected("no closing bracket");
    }

    /// When its last note ends.
    float End() const { return _beat; }

private:
    /// Up to the closing bracket or the end.
    void Play(Text& text, int depth) {
        if (depth > 8) throw std::runtime_error("its brackets and phrases lie too deep in each other");
        for (;;) {
            text.SkipSpace();
            if (text.rest.empty() || text.rest[0] == ')') return;
            if (text.Take('(')) {
                const Text group = text;
                Play(text, depth + 1);
                if (!text.Take(')') || !text.Take('x')) text.Expected("\")x\" and a number");
                for (float times = text.TakeNumber(); times > 1; --times) {
                    Text again = group;
                    Play(again, depth + 1);
                }
            } else if (text.rest[0] >= 'a' && text.rest[0] <= 'z') {
                const std::string name(text.rest.substr(0, text.rest.find_first_of(" |)")));
                const auto phrase = _score.phrases.find(name);
                if (phrase == _score.phrases.end()) text.Expected("the name of a phrase");
                text.rest.remove_prefix(name.size());
                Text notes{phrase->second};
                Play(notes, depth + 1);
                if (!notes.rest.empty()) notes.Expected("no closing bracket");
            } else {
                Strike(text);
            }
        }
    }

    float TakePitch(Text& text) const {
        if (text.rest.empty() || text.rest[0] < '0' || text.rest[0] > '9') return text.TakeNote();
        const int step = static_cast<int>(text.TakeNumber()) - 1, size = static_cast<int>(_scale.size());
        if (step < 0 || size == 0) throw std::runtime_error("notes are counted from 1 up a \"scale\"");
        return _scale[static_cast<size_t>(step % size)] * std::exp2(static_cast<float>(step / size));
    }

    void Strike(Text& text) {
        struct Pitch {
            float from, to;
        };
        std::vector<Pitch> chord;
        if (!text.Take('-')) {
            do {
                const float from = TakePitch(text);
                chord.push_back({from, text.Take('>') ? TakePitch(text) : from});
            } while (text.Take('+'));
        }
        if (text.Take(':')) _length = text.TakeNumber();
        const float force = text.Take('!') ? text.TakeNumber() : 1;
        if (!text.rest.empty() && text.rest.find_first_of(" |)") != 0) text.Expected("a space");

        const float perBeat = 60 / _score.tempo;
        float seconds = _beat * perBeat;
        if (!(_length >= 0) || seconds + _length * perBeat > LongestSeconds) {
            throw std::runtime_error("it is too long");
        }
        for (const Pitch& pitch : chord) {
            Add(Note(pitch.from, pitch.to, _length * perBeat), seconds, force);
            seconds += 0.012f;  // a hand does not strike all strings at once
        }
        _beat += _length;
    }

    /// Most notes come again and again.
    const std::vector<float>& Note(float from, float to, float seconds) {
        std::vector<float>& note = _played[{from, to, seconds}];
        if (note.empty()) note = PlayNote(_track.instrument, from, to, seconds);
        if (note.empty()) throw std::runtime_error("there is no such instrument");
        return note;
    }

    void Add(const std::vector<float>& note, float seconds, float force) {
        const size_t start = static_cast<size_t>(seconds * SampleRate), end = start + note.size();
        for (std::vector<float>* side : {&_sides.left, &_sides.right}) {
            if (side->size() < end) side->resize(end);
        }
        const float turn = (std::clamp(_track.pan, -1.0f, 1.0f) + 1) * 0.785398f;
        const float volume = _track.volume * force * 1.4142f;
        const float left = std::cos(turn) * volume, right = std::sin(turn) * volume;
        for (size_t i = 0; i < note.size(); ++i) {
            _sides.left[start + i] += note[i] * left;
            _sides.right[start + i] += note[i] * right;
        }
    }

    const Score& _score;
    const ScoreTrack& _track;
    Sides& _sides;
    std::vector<float> _scale;
    std::map<std::array<float, 3>, std::vector<float>> _played;
    float _beat, _length = 1;
};

/// The reverb of a small wooden room: parallel comb filters, each echo duller than the last, and all-pass
/// filters that blur them.
void AddReverb(std::vector<float>& samples, float amount, size_t shift) {
    samples.resize(samples.size() + SampleRate * 3 / 2);
    std::vector<float> wet(samples.size());
    for (const size_t length : {1187, 1301, 1423, 1543, 1667, 1789}) {
        std::vector<float> line(length + shift);
        float dull = 0;
        for (size_t i = 0, at = 0; i < wet.size(); ++i, at = at + 1 == line.size() ? 0 : at + 1) {
            const float echo = line[at];
            wet[i] += echo;
            dull += (echo - dull) * 0.6f;
            line[at] = samples[i] + dull * 0.82f;
        }
    }
    for (const size_t length : {571, 389, 233}) {
        std::vector<float> line(length + shift);
        for (size_t i = 0, at = 0; i < wet.size(); ++i, at = at + 1 == line.size() ? 0 : at + 1) {
            const float old = line[at];
            line[at] = wet[i] + old * 0.5f;
            wet[i] = old - line[at] * 0.5f;
        }
    }
    for (size_t i = 0; i < samples.size(); ++i) samples[i] += wet[i] * amount * 0.12f;
}

/// What still sounds after the last beat is heard over the first ones.
void CloseLoop(std::vector<float>& samples, size_t length) {
    for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
    samples.resize(length);
}

/// Silence at the end would keep a source busy for nothing.
void EndSoftly(std::vector<float>& samples, size_t channels) {
    size_t end = samples.size();
    while (end > channels && std::abs(samples[end - 1]) < 0.002f) --end;
    end -= end % channels;
    samples.resize(end);
    const size_t fade = std::min<size_t>(end, channels * SampleRate / 50);
    for (size_t i = 0; i < fade; ++i)
        samples[end - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
}

/// ", line 3" for a track of that score.
std::string PlaceOf(size_t track, std::string_view json) {
    const LinedText text(json);
    const Value& written = (*text.Content().Find("tracks")->As<Value::List>())[track];
    const auto* fields = written.As<Value::Map>();
    return fields->empty() ? "" : ", line " + std::to_string(text.LineOf(fields->front()));
}

std::string Render(const Score& score, std::string_view json) {
    if (!(score.tempo > 0)) throw std::runtime_error("the tempo must be above 0");
    Sides sides;
    float beats = 0;
    for (const ScoreTrack& track : score.tracks) {
        try {
            beats = std::max(beats, Player(score, track, sides).End());
        } catch (const std::exception& failure) {
            throw std::runtime_error("the track of \"" + track.instrument + "\": " + failure.what() +
                                     PlaceOf(static_cast<size_t>(&track - score.tracks.data()), json));
        }
    }
    if (sides.left.empty()) throw std::runtime_error("it is silent");
    if (score.reverb > 0) {
        AddReverb(sides.left, score.reverb, 0);
        AddReverb(sides.right, score.reverb, 23);
    }
    const size_t length = static_cast<size_t>(beats * 60 / score.tempo * SampleRate);
    if (score.loop && length > 0) {
        CloseLoop(sides.left, length);
        CloseLoop(sides.right, length);
    }

    std::vector<float> samples;
    const size_t channels = score.stereo ? 2 : 1;
    samples.reserve(sides.left.size() * channels);
    for (size_t i = 0; i < sides.left.size(); ++i) {
        if (score.stereo) {
            samples.push_back(sides.left[i]);
            samples.push_back(sides.right[i]);
        } else {
            samples.push_back((sides.left[i] + sides.right[i]) / 2);
        }
    }
    float loudest = 1e-6f;
    for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
    for (float& sample : samples) sample *= std::clamp(score.volume, 0.0f, 1.0f) / loudest;
    if (!score.loop) EndSoftly(samples, channels);
    return EncodeVorbis(samples, static_cast<int>(channels), SampleRate);
}

}  // namespace

std::string RenderScore(std::string_view json, std::string* error) {
    Score score;
    if (!FromJson(json, score, error)) return {};
    try {
        return Render(score, json);
    } catch (const std::exception& failure) {
        if (error) *error = failure.what();
        return {};
    }
}

std::string ScoreVersion() { return "3"; }

}  // namespace vantrel
