#pragma once

#include <optional>

namespace vantrel {

/// What has stopped a play before the level was won.
enum class StoppedBy { FullRack, Time, Bomb, EmptyPurse };

enum class PlayState {
    None,
    Loading,          ///< asked for; it has cost nothing yet
    Falling,          ///< the tiles come down, and whatever else goes before the first touch
    Playing,          ///< the player may take tiles
    SwitchingBoards,  ///< one board is cleared, and the next one slides in
    Stopped,          ///< before the board was cleared; the player may still be offered a way on
    Ended             ///< won or lost
};

/// Where the play of a level stands. It ends in exactly one way, once: whatever comes too late, such as a
/// bomb that goes off with the last match or a popup that is confirmed after it, is refused.
class LevelPlay {
public:
    PlayState State() const { return _state; }
    bool Is(PlayState state) const { return _state == state; }
    /// Whether nothing that the player does now can change how it ends.
    bool IsOver() const { return Is(PlayState::Stopped) || Is(PlayState::Ended); }
    /// Whether this has stopped the play, and the player has not gone on since.
    bool WasStoppedBy(StoppedBy what) const { return _stoppedBy == what; }
    /// A number that tells this play from those before it.
    int Number() const { return _number; }
    /// Whether the play with that number is still stopped: what lets it go on may have taken a while.
    bool IsStopped(int number) const { return _number == number && Is(PlayState::Stopped); }

    /// Moves on to the next state. False, and nothing happens, when there is no way there from here.
    /// `Loading` begins a new play, and `by` is what has stopped it.
    bool Go(PlayState next, std::optional<StoppedBy> by = {}) {
        if (!LeadsTo(next)) return false;
        if (next == PlayState::Loading) ++_number;
        if (next != PlayState::Ended) _stoppedBy = by;
        _state = next;
        return true;
    }

private:
    bool LeadsTo(PlayState next) const {
        switch (next) {
            case PlayState::Loading:
                return true;
            case PlayState::Falling:
                return Is(PlayState::Loading);
            case PlayState::Playing:
                return Is(PlayState::Falling) || Is(PlayState::SwitchingBoards) || Is(PlayState::Stopped);
            case PlayState::SwitchingBoards:
                return Is(PlayState::Playing);
            case PlayState::Stopped:
                return Is(PlayState::Playing) || Is(PlayState::SwitchingBoards);
            case PlayState::Ended:
                return !Is(PlayState::None) && !Is(PlayState::Ended);
            case PlayState::None:
                break;
        }
        return false;
    }

    PlayState _state = PlayState::None;
    std::optional<StoppedBy> _stoppedBy;
    int _number = 0;
};

}  // namespace vantrel
