#pragma once

#include <vector>

#include "engine/base/event.h"

namespace vantrel {

class FeatureResolver;

/// When a feature has its turn, from the first to the last. Those with the same one follow each other as they
/// were registered.
enum class LobbyTurn {
    Chests,
    Friends,
    Events,
    TileMetaGame,
    Freebies,
    InfiniteLives,
    RewardCalendar,
    DailyChallenge,
    LuckyPetals,
    Rating,
    TilesOfFortune,
    ZenZone,
    LunarSale,
    Sales,
    FortuneCookie,
    DragonflyRace,
    Collector,
    LikeUs
};

/// A feature that may have something to tell when the player comes into the lobby. It needs nothing but this
/// interface to be asked, each time.
class ILobbyPopupSource {
public:
    virtual ~ILobbyPopupSource() = default;

    /// Raised when something has come up that a player who is in the lobby already should hear of.
    Event<> OnNews;

    /// Called before the lobby can be seen. What the server says may have changed since the last time.
    virtual void CheckEventSchedule() {}

    virtual LobbyTurn Turn() const = 0;
    /// Asks for a popup when one is due. How often that is, is for the feature to know: once in a run, or in
    /// a cycle.
    virtual void CheckAndShowPopup() = 0;
    /// Whether it is a question or an offer: nobody wants to hear those right after a level that was not won.
    virtual bool WaitsForBetterMoment() const { return false; }
};

std::vector<ILobbyPopupSource*> PopupSourcesInTurn(const FeatureResolver& features);

}  // namespace vantrel
