#pragma once

#include <functional>
#include <vector>

namespace vantrel {

class FeatureResolver;

/// When a guest has their turn, from the first to the last. Those with the same one follow each other as they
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

/// What a guest has to say.
enum class LobbyWord {
    Now,       ///< can't wait: it would be lost, or is the player's already
    Result,    ///< something was won or lost, or has ended
    News,      ///< something begins
    Reminder,  ///< a button in the lobby says the same. The first time it is news
};

/// A feature that may have something to tell when the player comes into the lobby. It needs nothing but this
/// interface to be asked, each time.
class ILobbyGuest {
public:
    virtual ~ILobbyGuest() = default;

    /// Before the lobby can be seen. What the server says may have changed since the last time.
    virtual void CheckEventSchedule() {}

    virtual LobbyTurn Turn() const = 0;
    /// What it would say at this visit, if anything.
    virtual LobbyWord Word() const { return LobbyWord::News; }
    /// Asks for a popup when one is due. Nothing may be lost while nobody asks.
    virtual void CheckAndShowPopup() = 0;
};

std::vector<ILobbyGuest*> GuestsInTurn(const FeatureResolver& features);

/// A guest at the lobby's door.
struct LobbyCaller {
    ILobbyGuest* guest = nullptr;
    LobbyWord word = LobbyWord::News;
    int lastTime = 0;  ///< that it has said something, in minutes; 0 for never
};

struct LobbyVisit {
    int time = 0;          ///< counted like `LobbyCaller::lastTime`
    bool isTaken = false;  ///< by a letter
    bool hasNewTiles =
        false;  ///< which are explained on the way here, or right after it: that is news enough
};

/// One thing at a visit: the guests are asked until one has spoken, and the others again at the next visit.
/// Whoever has spoken last comes last, so that everybody has their turn. Of what the player knows, one guest
/// a day reminds them, when there is nothing else.
///
/// `ask` says whether the guest has spoken.
void HearGuests(std::vector<LobbyCaller> callers, const LobbyVisit& visit,
                const std::function<bool(const LobbyCaller&)>& ask);

}  // namespace vantrel
