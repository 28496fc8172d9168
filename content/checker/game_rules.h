#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "content/checker/sources.h"
#include "engine/records/value.h"

namespace vantrel {

class Runtime;

// What settings can say although nobody could play with it.

/// Notes what is wrong with what an object says under a key; where it says nothing there, with the object.
using Complain = std::function<void(const Value& object, std::string_view key, const std::string& what)>;

/// The game takes prices from here when its server names none: without them, the goods cost nothing.
void CheckPrices(const Value& features, const Complain& complain);
/// A product without a price can't be bought, and of two with one id the second never is.
void CheckProducts(const Value& features, const Complain& complain);
/// The shop leaves out without a word what it can't show.
void CheckShop(const Value& features, Runtime& runtime, const Complain& complain);
/// In a round without prizes all cookies are the cat's.
void CheckCookies(const Value& features, const Complain& complain);
/// The game asks for triggers by their names.
void CheckTriggers(const Value& features, const Complain& complain);
/// A letter comes once for its id, and in each language.
void CheckLetters(const Value& letters, const Languages& languages, const Complain& complain);
/// One quest follows the other by its number. Where one is missing, there is never a next one.
void CheckQuests(const Value& quests, const Complain& complain);
/// The game passes over conditions that it does not know.
void CheckDifficulty(const Value& difficulty, const Complain& complain);
/// Each moment at which a phone may tremble has its line, if only with a 0.
void CheckMoments(const Value& vibrations, const Complain& complain);
/// Each thing must come up for sale at some time, where players can find it: a garden is finished with the
/// last one, and only then comes the next garden.
void CheckGardens(const Value& gardens, Runtime& runtime, const Complain& complain);
/// A game with fewer tiles than its popup shows can't be won, and nobody can leave it.
void CheckFortune(const Value& settings, Runtime& runtime, const Complain& complain);

}  // namespace vantrel
