#include "game/goods/occasions/lobby_guest.h"

#include <algorithm>

#include "framework/core/feature_resolver.h"

namespace vantrel {

std::vector<ILobbyGuest*> GuestsInTurn(const FeatureResolver& features) {
    std::vector<ILobbyGuest*> guests = features.All<ILobbyGuest>();
    std::ranges::stable_sort(
        guests, [](const ILobbyGuest* a, const ILobbyGuest* b) { return a->Turn() < b->Turn(); });
    return guests;
}

}  // namespace vantrel
