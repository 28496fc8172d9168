#pragma once

#include <functional>
#include <string>

#include "engine/base/random.h"
#include "game/level/play/gameplay_view.h"

namespace vantrel {

class Runtime;

/// Plays the level on the screen for a drive script, with touches like those of a finger.
class LevelPlayer {
public:
    /// `frame` lets one frame pass.
    LevelPlayer(Runtime& runtime, std::function<void()> frame)
        : _runtime(runtime), _frame(std::move(frame)) {}

    /// Clears all boards. Gives what went wrong, or nothing when all is well.
    std::string Win();
    /// Fills the rack with tiles that don't match. Gives what went wrong, or nothing.
    std::string Lose();

private:
    template <class TView>
    TView* Shown() const;
    GameplayView* View() const;
    /// Lets frames pass until the boards stand still and take touches. False when that never happens.
    bool WaitForBoard();
    std::string ClearBoard(int plansLeft = 10);
    std::string ClearSpecialBoard();
    /// The tile to touch now, none when there is none. `way` is how the player means to go on.
    TilePtr ChooseNext(std::vector<int>& way);
    bool ClosePopups();
    /// Uses a power-up that is new, since its introduction lets the player touch nothing else. False when
    /// there is none.
    bool UseNewPowerUp();
    void Touch(Vec2 place);
    /// Takes a tile, or uses a new power-up instead.
    std::string Take(const TilePtr& tile);
    void Frames(int count);

    Runtime& _runtime;
    const std::function<void()> _frame;
    Random _chance{1};
};

}  // namespace vantrel
