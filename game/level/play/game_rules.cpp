#include "game/level/play/game_rules.h"

#include <algorithm>
#include <iterator>

namespace vantrel {

namespace {

// clang-format off
constexpr GameRules AllGameRules[] = {
    // game type                    road   life   events powers menu   clock                 won    leaving costs
    {GameType::Default,             true,  true,  true,  true,  true,  PlayClock::None,      false, LeavingCost::Life},
    {GameType::DailyChallenge,      false, false, false, false, false, PlayClock::Countdown, false, LeavingCost::Try},
    {GameType::TapIntoItChallenge,  false, false, false, false, false, PlayClock::None,      false, LeavingCost::Nothing},
    {GameType::ZenZone,             false, true,  false, false, true,  PlayClock::None,      false, LeavingCost::Life},
    {GameType::SamuraiBlitz,        false, false, false, false, false, PlayClock::Stopwatch, false, LeavingCost::Try},
    {GameType::CoinRush,            true,  false, false, false, false, PlayClock::Countdown, true,  LeavingCost::Try},
};
// clang-format on

}  // namespace

GameRules RulesOf(GameType gameType, bool isTest) {
    const auto* found = std::ranges::find(AllGameRules, gameType, &GameRules::GameType);
    GameRules rules = found == std::end(AllGameRules) ? AllGameRules[0] : *found;
    if (!isTest) return rules;
    rules.IsOnMainRoad = rules.CostsALife = rules.HasEvents = false;
    rules.HasMenu = false;
    rules.Leaving = LeavingCost::Nothing;
    rules.IsTest = true;
    return rules;
}

}  // namespace vantrel
