#pragma once

#include <functional>

namespace vantrel {

class Runtime;
struct Options;

// Lets a script play the game, at full speed with a stepped clock:
//
//     wait GameplayView        until an object of that name is shown; "wait 1.5" lets so many seconds pass
//     tap _playButton          as a finger would, at its place, only if nothing covers it
//     twice 0.25 _playButton   the same, and again so many seconds later, whatever lies there by then
//     blind _playButton        taps where the last "wait" for it saw it, whatever lies there now
//     shot lobby.png           what the screen shows now
//     expect lives 4           a value of the player's record
//     expect coins -60         what has come or gone since the last look at it, in the same process
//     look coins               takes such a look, and expects nothing
//     fumble 60                touches, drags and goes back anywhere, for so many seconds
//     win, lose                plays the level that is on, tile by tile
//     pace 6                   from now on that takes six times as long
//     back                     presses the back key
//     circle                   draws one with a finger, which opens the developers' panel
//     clear                    closes all popups
//     open vantrel://...       a link, as if somebody had clicked on it while the game runs
//     type 12                  on the keyboard: a text, or one of the keys Enter, Tab, Left, Ctrl+Z …
//     tester set_level 30      a command that some feature has for testers, where the game was started with
//                              "--environment qa", which begins with "tap _loginButton"; "tester help"
//                              lists them
//     away 900                 leaves the game for so many seconds, as for a phone call: it is hidden
//     kill 37                  ends the process 37 frames later; the next line starts it again with its data
//     doom 37.5                the same in the middle of a frame, wherever the script is by then, which ends
//                              with that
//     maybe tap _claimButton   a line that may fail, and soon does when there is nothing to do
//
// "with --environment qa", at its top, gives the game an option; those of the command line count for more.
// With "--trouble Late" each answer comes up to five seconds later, by the script's own time.
// A name is an object's, or a field's of the topmost shown view that has it. The script is kept by a process
// of its own, which starts the game in another one and tells it line after line what to do.

/// Plays the whole script, and gives the exit code. A line that can't go on is named. `play` is the game,
/// which runs in a process of its own from each start to its end.
int Drive(Options options, const std::function<int(Options&)>& play);

/// The game's side: reads lines from the standard input, does them, and answers "ok" or what went wrong. An
/// impatient player presses each button up to five times, and taps about while popups come.
int ObeyDriver(Runtime& runtime, bool isImpatient);

}  // namespace vantrel
