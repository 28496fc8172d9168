#pragma once

#include <string>
#include <string_view>

namespace vantrel {

/// Plays a short text score and gives it encoded, as `AudioClip` takes it; empty, with an error, for a broken one.
///
///     { "tempo": 96, "reverb": 0.3, "loop": true, "stereo": true,
///       "tracks": [
///         { "instrument": "koto", "volume": 0.7, "pan": -0.3,
///           "notes": "D4:1 A4:1 (D5:0.5 F5:0.5)x2 -:1 D4+A4:2!0.6" } ] }
///
/// A note is its pitch, a colon and its length in beats; "-" is a rest, "+" joins notes into a chord, "!" sets how hard
/// it is struck (1 is usual), and "(…)x3" repeats. Instruments: koto, harp, marimba, block, clack, drop, bell, chime,
/// flute, pad, wind, drum. A looping score has no seam: what still sounds at its end goes on at its beginning.
std::string RenderScore(std::string_view json, std::string* error);

/// Changes whenever the same score sounds different.
std::string ScoreVersion();

}  // namespace vantrel
