#include "game/pastimes/cookie/cookie_game.h"

#include <algorithm>

#include "engine/base/random.h"

namespace vantrel {

namespace {

/// What the cookies of a round may hold. The first list that has this round decides.
std::vector<const FortuneCookieReward*> PrizesOf(const FortuneCookieGameContentV2& rules, int round) {
    const auto pool = std::ranges::find_if(
        rules.listOfRewards, [round](const auto& list) { return list.from <= round && round <= list.to; });
    std::vector<const FortuneCookieReward*> prizes;
    if (pool == rules.listOfRewards.end()) return prizes;
    for (const FortuneCookieReward& reward : pool->items) {
        const bool isPrize = AreAllKnown({reward.item}) && FromGameContentItem(reward.item).Any();
        if (reward.chance > 0 && isPrize) prizes.push_back(&reward);
    }
    return prizes;
}

}  // namespace

bool CookieGame::CanBePlayed(const FortuneCookieGameContentV2& rules) {
    for (size_t round = 1; round <= rules.levels.size(); ++round) {
        if (PrizesOf(rules, static_cast<int>(round)).empty()) return false;
    }
    return !rules.levels.empty();
}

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

/// Draws a prize by its share of all chances.
CookieGame::Cookie CookieGame::Draw() const {
    const std::vector<const FortuneCookieReward*> prizes = PrizesOf(_rules, _round);
    if (prizes.empty()) return {};
    float total = 0;
    for (const FortuneCookieReward* reward : prizes) total += reward->chance;
    float place = _random.Range(0.0f, total);
    size_t drawn = 0;
    while (drawn + 1 < prizes.size() && place >= prizes[drawn]->chance) place -= prizes[drawn++]->chance;
    const FortuneCookieReward& reward = *prizes[drawn];
    return {FromGameContentItem(reward.item), reward.name, reward.rarity == "special", false, false};
}

bool CookieGame::Pick(size_t cookie) {
    if (IsOver()) return false;
    _cookies.at(cookie).isOpen = true;
    if (_cookies[cookie].isBadLuck) return false;
    _totalRewardItems = _totalRewardItems + _cookies[cookie].items * (IsGolden() ? 2 : 1);
    ++_round;
    StartRound();
    return true;
}

bool CookieGame::CanPick() const {
    return !IsOver() && std::ranges::any_of(_cookies, [](const Cookie& cookie) { return !cookie.isOpen; });
}

}  // namespace vantrel
