#pragma once

#include <string>
#include <string_view>

namespace vantrel {

/// Plays a short text score and gives it encoded, as `AudioClip` takes it; empty, with an error, for a broken
/// one.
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
std::string RenderScore(std::string_view json, std::string* error);

/// A text that changes whenever the same score sounds different.
std::string ScoreVersion();

}  // namespace vantrel
