#include "game/goods/occasions/lobby_guest.h"

#include <algorithm>
#include <tuple>

#include "framework/core/feature_resolver.h"

namespace vantrel {

std::vector<ILobbyGuest*> GuestsInTurn(const FeatureResolver& features) {
    std::vector<ILobbyGuest*> guests = features.All<ILobbyGuest>();
    std::stable_sort(guests.begin(), guests.end(),
                     [](const ILobbyGuest* a, const ILobbyGuest* b) { return a->Turn() < b->Turn(); });
    return guests;
}

void HearGuests(std::vector<LobbyCaller> callers, const LobbyVisit& visit,
                const std::function<bool(const LobbyCaller&)>& ask) {
    constexpr int day = 24 * 60;
    const auto isKnown = [](const LobbyCaller& caller) {
        return caller.word == LobbyWord::Reminder && caller.lastTime > 0;
    };
    const bool wasReminded = std::ranges::any_of(callers, [&](const LobbyCaller& caller) {
        return isKnown(caller) && caller.lastTime / day == visit.time / day;
    });
    std::ranges::stable_sort(callers, {}, [&](const LobbyCaller& caller) {
        return std::tuple(caller.word != LobbyWord::Now, isKnown(caller), caller.lastTime, caller.word);
    });
    bool isTaken = visit.isTaken;
    for (const LobbyCaller& caller : callers) {
        const bool mustWait = isTaken || (visit.hasNewTiles && caller.word != LobbyWord::Result) ||
                              (isKnown(caller) && wasReminded);
        if ((caller.word == LobbyWord::Now || !mustWait) && ask(caller)) isTaken = true;
    }
}

}  // namespace vantrel
