#include "game/pastimes/cookie/cookie_game.h"

#include <algorithm>

#include "engine/base/random.h"

namespace vantrel {

CookieGame::CookieGame(const FortuneCookieGameContentV2& rules, int cookiesPerRound, Random& random)
    : _rules(rules), _cookiesPerRound(static_cast<size_t>(std::max(cookiesPerRound, 1))), _random(random) {
    StartRound();
}

void CookieGame::StartRound() {
    _cookies.assign(_cookiesPerRound, {});
    if (IsOver()) return;
    const FortuneCookieRound& round = _rules.levels[static_cast<size_t>(_round) - 1];
    _continuePrice = round.continuePrice;
    const int cats =
        (round.forceBlackCat ? 1 : 0) + (_random.Range(0.0f, 1.0f) < round.blackCatChance ? 1 : 0);
    std::vector<size_t> places;
    for (size_t i = 0; i < _cookies.size(); ++i) places.push_back(i);
    for (int cat = 0; cat < cats && !places.empty(); ++cat) {
        places.erase(places.begin() + _random.Range(0, static_cast<int>(places.size())));
    }
    for (const size_t place : places) _cookies[place] = Draw();
}

/// Draws a prize by its share of all chances. The first list that has this round decides.
CookieGame::Cookie CookieGame::Draw() const {
    for (const FortuneCookieRewardsPool& pool : _rules.listOfRewards) {
        if (_round < pool.from || _round > pool.to) continue;
        float total = 0, sum = 0;
        for (const FortuneCookieReward& reward : pool.items) total += reward.chance;
        const float place = _random.Range(0.0f, total);
        for (const FortuneCookieReward& reward : pool.items) {
            sum += reward.chance;
            if (place < sum)
                return {FromGameContentItem(reward.item), reward.name, reward.rarity == "special", false,
                        false};
        }
        return {};
    }
    return {};
}

bool CookieGame::Pick(size_t cookie) {
    if (IsOver()) return false;
    _cookies.at(cookie).isOpen = true;
    if (_cookies[cookie].isBadLuck) return false;
    _total = _total + _cookies[cookie].items * (IsGolden() ? 2 : 1);
    ++_round;
    StartRound();
    return true;
}

bool CookieGame::CanPick() const {
    return !IsOver() && std::ranges::any_of(_cookies, [](const Cookie& cookie) { return !cookie.isOpen; });
}

}  // namespace vantrel
