#pragma once

#include <string>
#include <vector>

#include "game/pastimes/cookie/fortune_cookie_records.h"

namespace vantrel {

class Random;

/// One game of fortune cookies: a round after the other, in each of which one cookie is broken. What was won
/// adds up, golden rounds count twice, and the cat takes it all unless somebody pays it off.
class CookieGame {
public:
    struct Cookie {
        Items items;
        std::string name;
        bool isSpecial = false, isBadLuck = true;
        bool isOpen = false;
    };

    /// Whether there are rounds, and something to win in each. Otherwise its cookies would hold only cats.
    static bool CanBePlayed(const FortuneCookieGameContentV2& rules);

    CookieGame(const FortuneCookieGameContentV2& rules, int cookiesPerRound, Random& random);

    int Round() const { return _round; }  ///< from 1 on
    const std::vector<FortuneCookieRound>& Rounds() const { return _rules.levels; }
    int RoundsCount() const { return static_cast<int>(_rules.levels.size()); }
    bool IsOver() const { return _round > RoundsCount(); }
    bool IsGolden() const {
        return !IsOver() && _rules.levels[static_cast<size_t>(_round) - 1].isGoldenRound;
    }
    int ContinuePrice() const { return _continuePrice; }
    const std::vector<Cookie>& Cookies() const { return _cookies; }
    const Items& Total() const { return _totalRewardItems; }

    /// Breaks a cookie. False for the cat. Otherwise the next round has begun, with new cookies.
    bool Pick(size_t cookie);
    /// Whether a cookie can be picked, also because the cat was paid off.
    bool CanPick() const;

private:
    void StartRound();
    Cookie Draw() const;

    const FortuneCookieGameContentV2 _rules;
    const size_t _cookiesPerRound;
    Random& _random;
    std::vector<Cookie> _cookies;
    Items _totalRewardItems;
    int _round = 1, _continuePrice = 0;
};

}  // namespace vantrel
