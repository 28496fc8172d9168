#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "content/checker/sources.h"
#include "engine/records/value.h"

namespace vantrel {

class Runtime;
struct SingleBoard;

// Rules of the game that settings can break although they are readable.

/// Notes a fault in what an object says under a key. If the object has no such key, the fault is the
/// object's.
using Complain = std::function<void(const Value& object, std::string_view key, const std::string& what)>;

/// When an event comes again. Only the server reads that, so there is no record for it.
void CheckCycles(const Value& features, const Complain& complain);
/// The game takes prices from here when its server names none. Without them, the goods would be free.
void CheckPrices(const Value& features, const Complain& complain);
/// A product without a price can't be bought, of two with one id the second never is, and a pack gives what
/// stands on it.
void CheckProducts(const Value& features, const Complain& complain);
/// The shop silently leaves out packs that it can't show.
void CheckShop(const Value& features, Runtime& runtime, const Complain& complain);
/// Each round of fortune cookies needs prizes. Without any, the cat is in all of its cookies.
void CheckCookies(const Value& features, const Complain& complain);
/// The game only asks for triggers that it knows by name.
void CheckTriggers(const Value& features, const Complain& complain);
/// Each level pays something, however far somebody comes.
void CheckLevelRewards(const Value& features, const Complain& complain);
/// Each letter needs an id of its own and a type, or it never comes, and words in every language.
void CheckLetters(const Value& letters, const Languages& languages, const Complain& complain);
/// Whether a rope runs over a picture that doesn't hang on it, as if it did.
bool HasRopeOverOthers(const SingleBoard& board);
/// One quest follows the other by its number. Where one is missing, there is never a next one.
void CheckQuests(const Value& quests, const Complain& complain);
/// The game passes over conditions that it does not know.
void CheckDifficulty(const Value& difficulty, const Complain& complain);
/// How requests are sent: seconds where milliseconds are meant would end all of them at once.
void CheckRequests(const Value& settings, const Complain& complain);
/// Each moment at which a phone may vibrate has its line, if only with a 0.
void CheckMoments(const Value& vibrations, const Complain& complain);
/// Each thing must come up for sale at some time, where players can find it: a garden is finished with the
/// last one, and only then comes the next garden.
void CheckGardens(const Value& gardens, Runtime& runtime, const Complain& complain);
/// A game of fortune with fewer tiles than its popup shows can't be won, and only a win closes the popup.
void CheckFortune(const Value& settings, Runtime& runtime, const Complain& complain);

}  // namespace vantrel
