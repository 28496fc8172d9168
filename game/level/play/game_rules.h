#pragma once

#include "game/level/levels/level_data.h"

namespace vantrel {

enum class PlayClock { None, Countdown, Stopwatch };

/// What the player has to give up for leaving a level in the middle.
enum class LeavingCost { Nothing, Try, Life };

/// What is being played, and what follows from it: a row for each game type, in game_rules.cpp.
///
///     if (GetFeature<GameplayFeature>()->Played().HasPowerUps) …
///
/// gives the row of the current play. It is chosen anew for each level, before anything of it shows, on the
/// open screen too: the next level of the main road may be a coin rush. What a game type looks and sounds
/// like goes by `Played().GameType`.
struct GameRules {
    vantrel::GameType GameType{};
    bool IsOnMainRoad;  ///< a win leads to the player's next level, and counts for streaks
    bool CostsALife;    ///< taken as it begins; a win brings it back
    bool HasEvents;     ///< events hide tiles in it, lucky petals count it, and a loss ends streaks
    bool HasPowerUps;
    bool HasMenu;  ///< others have a button that leads out at once
    PlayClock Clock;
    bool IsAlwaysWon;  ///< who runs out of time or of room has won as well
    LeavingCost Leaving;
    bool IsTest = false;  ///< of the level that is open in the editor: it leaves nothing behind
};

/// The rules of a game type. A test is played by the same ones, but nothing is at stake.
GameRules RulesOf(GameType gameType, bool isTest = false);

}  // namespace vantrel
