#include "game/goods/occasions/lobby_popup_source.h"

#include <algorithm>

#include "framework/core/feature_resolver.h"

namespace vantrel {

std::vector<ILobbyPopupSource*> PopupSourcesInTurn(const FeatureResolver& features) {
    std::vector<ILobbyPopupSource*> sources = features.All<ILobbyPopupSource>();
    std::ranges::stable_sort(sources, [](const ILobbyPopupSource* a, const ILobbyPopupSource* b) {
        return a->Turn() < b->Turn();
    });
    return sources;
}

}  // namespace vantrel
