#include "engine/audio/score.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>
#include <vector>

#include "engine/audio/instruments.h"
#include "engine/audio/vorbis_writer.h"
#include "engine/records/json.h"

namespace vantrel {

namespace {

struct ScoreTrack {
    std::string instrument;
    std::string notes;
    float volume = 1;
    float pan = 0;    ///< -1 left to 1 right
    float start = 0;  ///< in beats
};
BOOST_DESCRIBE_STRUCT(ScoreTrack, (), (instrument, notes, volume, pan, start))

struct Score {
    float tempo = 60;  ///< beats a minute; at 60 a beat is a second
    float reverb = 0;
    bool loop = false;
    bool stereo = false;
    float volume = 0.7f;  ///< of the loudest moment
    std::vector<ScoreTrack> tracks;
};
BOOST_DESCRIBE_STRUCT(Score, (), (tempo, reverb, loop, stereo, volume, tracks))

float TakeNumber(std::string_view& text) {
    float number = 0;
    const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (failure != std::errc()) throw std::runtime_error("expected a number at \"" + std::string(text.substr(0, 12)) + "\"");
    text.remove_prefix(static_cast<size_t>(end - text.data()));
    return number;
}

/// "C#5" to hertz.
float TakePitch(std::string_view& text) {
    constexpr std::string_view letters = "C D EF G A B";
    const size_t step = text.empty() ? std::string_view::npos : letters.find(text[0]);
    if (step == std::string_view::npos || text[0] == ' ') {
        throw std::runtime_error("expected a note at \"" + std::string(text.substr(0, 12)) + "\"");
    }
    text.remove_prefix(1);
    float key = static_cast<float>(step);
    for (; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.remove_prefix(1)) key += text[0] == '#' ? 1 : -1;
    key += 12 * (TakeNumber(text) + 1);
    return 440 * std::exp2((key - 69) / 12);
}

/// What a track plays, gathered while its notes are read.
class Player {
public:
    Player(const Score& score, const ScoreTrack& track, std::vector<float>& left, std::vector<float>& right)
        : _score(score), _track(track), _left(left), _right(right), _beat(track.start) {}

    /// Up to the closing bracket or the end.
    void Play(std::string_view& text, int depth = 0) {
        if (depth > 8) throw std::runtime_error("too many brackets");
        for (;;) {
            text.remove_prefix(std::min(text.find_first_not_of(" |\n"), text.size()));
            if (text.empty() || text[0] == ')') return;
            if (text[0] != '(') {
                Strike(text);
                continue;
            }
            text.remove_prefix(1);
            const std::string_view group = text;
            Play(text, depth + 1);
            if (!text.starts_with(")x")) throw std::runtime_error("a group ends with \")x\" and a number");
            text.remove_prefix(2);
            const int times = std::clamp(static_cast<int>(TakeNumber(text)), 1, 64);
            for (int i = 1; i < times; ++i) {
                std::string_view again = group;
                Play(again, depth + 1);
            }
        }
    }

    float Beat() const { return _beat; }

private:
    void Strike(std::string_view& text) {
        std::vector<float> pitches;
        if (text[0] == '-') {
            text.remove_prefix(1);
        } else {
            pitches.push_back(TakePitch(text));
            while (text.starts_with("+")) {
                text.remove_prefix(1);
                pitches.push_back(TakePitch(text));
            }
        }
        float beats = 1, force = 1;
        if (text.starts_with(":")) {
            text.remove_prefix(1);
            beats = TakeNumber(text);
        }
        if (text.starts_with("!")) {
            text.remove_prefix(1);
            force = TakeNumber(text);
        }
        const float perBeat = 60 / _score.tempo;
        for (const float pitch : pitches) {
            const std::vector<float> note = PlayNote(_track.instrument, pitch, beats * perBeat, force);
            if (note.empty()) throw std::runtime_error("there is no instrument \"" + _track.instrument + "\"");
            const auto start = static_cast<size_t>(_beat * perBeat * SampleRate);
            if (start + note.size() > SampleRate * 600u) throw std::runtime_error("it is longer than ten minutes");
            if (_left.size() < start + note.size()) _left.resize(start + note.size());
            if (_right.size() < _left.size()) _right.resize(_left.size());
            const float turn = (_track.pan + 1) * 0.785398f;
            const float left = std::cos(turn) * 1.4142f * _track.volume, right = std::sin(turn) * 1.4142f * _track.volume;
            for (size_t i = 0; i < note.size(); ++i) {
                _left[start + i] += note[i] * left;
                _right[start + i] += note[i] * right;
            }
        }
        _beat += beats;
    }

    const Score& _score;
    const ScoreTrack& _track;
    std::vector<float>&_left, &_right;
    float _beat;
};

/// A small room: echoes of several lengths, each a little duller than the last.
void AddReverb(std::vector<float>& samples, float amount, int shift) {
    if (amount <= 0) return;
    const std::vector<float> dry = samples;
    samples.resize(samples.size() + SampleRate * 3 / 2);
    std::vector<float> wet(samples.size());
    for (const int length : {1557, 1617, 1491, 1422, 1277, 1356}) {
        std::vector<float> line(static_cast<size_t>(length + shift));
        float dull = 0;
        for (size_t i = 0, at = 0; i < wet.size(); ++i, at = at + 1 == line.size() ? 0 : at + 1) {
            const float echo = line[at];
            wet[i] += echo;
            dull += (echo - dull) * 0.6f;
            line[at] = (i < dry.size() ? dry[i] : 0) + dull * 0.82f;
        }
    }
    for (size_t i = 0; i < samples.size(); ++i) samples[i] += wet[i] * amount * 0.12f;
}

std::string Render(const Score& score) {
    std::vector<float> left, right;
    float beats = 0;
    for (const ScoreTrack& track : score.tracks) {
        Player player(score, track, left, right);
        std::string_view notes = track.notes;
        player.Play(notes);
        if (!notes.empty()) throw std::runtime_error("a bracket is closed that was never opened");
        beats = std::max(beats, player.Beat());
    }
    if (left.empty()) throw std::runtime_error("it is silent");
    AddReverb(left, score.reverb, 0);
    AddReverb(right, score.reverb, 23);
    right.resize(left.size());

    if (score.loop) {
        const size_t length = static_cast<size_t>(beats * 60 / score.tempo * SampleRate);
        for (std::vector<float>* side : {&left, &right}) {
            for (size_t i = length; i < side->size(); ++i) (*side)[i % length] += (*side)[i];
            side->resize(length);
        }
    } else {
        // Silence at the end would keep a source busy for nothing.
        size_t end = left.size();
        while (end > 1 && std::abs(left[end - 1]) < 0.0008f && std::abs(right[end - 1]) < 0.0008f) --end;
        left.resize(end);
        right.resize(end);
    }
    float loudest = 0.001f;
    for (size_t i = 0; i < left.size(); ++i) loudest = std::max({loudest, std::abs(left[i]), std::abs(right[i])});
    const float gain = score.volume / loudest;
    std::vector<float> samples;
    samples.reserve(left.size() * (score.stereo ? 2 : 1));
    for (size_t i = 0; i < left.size(); ++i) {
        if (score.stereo) {
            samples.push_back(left[i] * gain);
            samples.push_back(right[i] * gain);
        } else {
            samples.push_back((left[i] + right[i]) / 2 * gain);
        }
    }
    return EncodeVorbis(samples, score.stereo ? 2 : 1, SampleRate);
}

}  // namespace

std::string RenderScore(std::string_view json, std::string* error) {
    Score score;
    if (!FromJson(json, score, error)) return {};
    try {
        if (!(score.tempo > 0)) throw std::runtime_error("the tempo must be above 0");
        return Render(score);
    } catch (const std::exception& failure) {
        if (error) *error = failure.what();
        return {};
    }
}

std::string ScoreVersion() { return "1"; }

}  // namespace vantrel
