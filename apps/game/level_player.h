#pragma once

#include <functional>
#include <string>

#include "game/level/play/gameplay_view.h"

namespace vantrel {

class Runtime;

/// Plays the level on the screen for a drive script, with touches like those of a finger.
class LevelPlayer {
public:
    /// `frame` lets one frame pass.
    LevelPlayer(Runtime& runtime, std::function<void()> frame)
        : _runtime(runtime), _frame(std::move(frame)) {}

    /// Clears all boards. What went wrong, nothing when all is well.
    std::string Win();
    /// Fills the rack with tiles that don't match.
    std::string Lose();

private:
    template <class TView>
    TView* Shown() const;
    GameplayView* View() const;
    /// Until the boards stand still and take touches. False when that never happens.
    bool WaitForBoard();
    std::string ClearBoard(int plansLeft = 10);
    std::string ClearSpecialBoard();
    bool ClosePopups();
    /// One that is new leaves the player nothing else to touch. False when there is none.
    bool UseNewHelp();
    void Touch(Vec2 place);
    /// Or uses a new help instead.
    std::string Take(const TilePtr& tile);
    void Frames(int count);

    Runtime& _runtime;
    const std::function<void()> _frame;
};

}  // namespace vantrel
