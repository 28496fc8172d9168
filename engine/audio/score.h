#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/class.hpp>

#include "engine/records/type_info.h"

namespace vantrel {

struct ScoreTrack {
    std::string instrument;
    std::string notes;
    float volume = 1;
    float pan = 0;    ///< -1 left to 1 right
    float start = 0;  ///< in beats

    static constexpr FieldNote fieldNotes[] = {{.field = "pan", .least = -1, .most = 1}};
};
BOOST_DESCRIBE_STRUCT(ScoreTrack, (), (instrument, notes, volume, pan, start))

/// A sound or a piece of music, written down:
///
///     { "tempo": 96, "scale": "D4 E4 G4 A4 B4", "reverb": 0.3, "loop": true, "stereo": true,
///       "phrases": { "call": "1:1 3 5:2", "answer": "6:0.5 5 3:3" },
///       "tracks": [
///         { "instrument": "koto", "volume": 0.7, "pan": -0.3, "notes": "(call answer)x2 -:1 D4+A4:2!0.6" },
///         { "instrument": "flute", "start": 16, "notes": "A5:3 G5>A5:1" } ] }
///
/// A note is a pitch, a colon and its length in beats; without a length it is as long as the one before it. A
/// pitch is "F#4", or a number that counts up the scale (6 is D5 here). "-" is a rest, "+" joins notes into a
/// chord, ">" glides to another pitch, "!" sets how hard the note is struck (1 is usual). "(…)x3" repeats,
/// and the name of a phrase plays it. Instruments: koto, harp, marimba, block, clack, drop, bell, chime,
/// flute, pad, wind, drum.
///
/// "volume" of the whole is that of its loudest moment. A looping score has no seam: what still sounds at its
/// end goes on at its beginning.
struct Score {
    float tempo = 60;  ///< beats a minute; at 60 a beat is a second
    std::string scale;
    float reverb = 0;
    bool loop = false;
    bool stereo = false;
    float volume = 0.7f;  ///< of the loudest moment
    std::map<std::string, std::string> phrases;
    std::vector<ScoreTrack> tracks;

    static constexpr FieldNote fieldNotes[] = {{.field = "volume", .most = 1}};
};
BOOST_DESCRIBE_STRUCT(Score, (), (tempo, scale, reverb, loop, stereo, volume, phrases, tracks))

/// Plays a score and gives it encoded, as `AudioClip` takes it; empty, with an error, for a broken one.
std::string RenderScore(std::string_view json, std::string* error);

/// A text that changes whenever the same score sounds different.
std::string ScoreVersion();

}  // namespace vantrel
