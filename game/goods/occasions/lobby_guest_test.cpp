#include "game/goods/occasions/lobby_guest.h"

#include <gtest/gtest.h>

#include <list>
#include <string>

namespace vantrel {
namespace {

constexpr int Day = 24 * 60, Today = 100 * Day, Yesterday = Today - 1;

struct Guest : ILobbyGuest {
    Guest(std::string name, LobbyWord word, int lastTime = 0, bool hasSomething = true)
        : name(std::move(name)), word(word), lastTime(lastTime), hasSomething(hasSomething) {}

    LobbyTurn Turn() const override { return {}; }
    void CheckAndShowPopup() override {}

    std::string name;
    LobbyWord word;
    int lastTime;
    bool hasSomething;
};

/// The names of those who speak.
std::string Heard(std::list<Guest>& guests, const LobbyVisit& visit) {
    std::string heard;
    std::vector<LobbyCaller> callers;
    for (Guest& guest : guests) callers.push_back({&guest, guest.word, guest.lastTime});
    HearGuests(callers, visit, [&](const LobbyCaller& caller) {
        auto& guest = static_cast<Guest&>(*caller.guest);
        if (!guest.hasSomething) return false;
        heard += (heard.empty() ? "" : " ") + guest.name;
        guest.lastTime = visit.time;
        return true;
    });
    return heard;
}

TEST(LobbyGuestTest, OneThingAtAVisit) {
    using enum LobbyWord;
    struct {
        std::list<Guest> guests;
        const char *heard, *heardAfterLetter, *heardWithNewTiles;
    } cases[] = {
        {{{"petals", News}, {"puzzle", Result, Yesterday}}, "petals", "", "puzzle"},
        {{{"petals", News, 0, false}, {"zen zone", News}}, "zen zone", "", ""},
        {{{"streak", Result, Today - 5}, {"puzzle", Result, Today - 9}}, "puzzle", "", "puzzle"},
        {{{"petals", News}, {"gift", Now, Today}}, "gift", "gift", "gift"},
        {{{"gift", Now}, {"race", Now}}, "gift race", "gift race", "gift race"},
        // Reminders: soon for what is new, otherwise once a day, each in its turn, after all others.
        {{{"cookie", Reminder}, {"petals", News}}, "petals", "", ""},
        {{{"sale", Reminder, Today}, {"cookie", Reminder}}, "cookie", "", ""},
        {{{"sale", Reminder, Today}, {"cookie", Reminder, Yesterday}}, "", "", ""},
        {{{"sale", Reminder, Yesterday}, {"cookie", Reminder, Yesterday - 1}}, "cookie", "", ""},
        {{{"sale", Reminder, Yesterday - Day}, {"streak", Result, Yesterday}}, "streak", "", "streak"},
    };
    for (const auto& c : cases) {
        const auto heard = [&](const LobbyVisit& visit) {
            std::list<Guest> guests = c.guests;
            return Heard(guests, visit);
        };
        constexpr int now = Today + 60;
        EXPECT_EQ(heard({.time = now}), c.heard) << &c - cases;
        EXPECT_EQ(heard({.time = now, .isTaken = true}), c.heardAfterLetter) << &c - cases;
        EXPECT_EQ(heard({.time = now, .hasNewTiles = true}), c.heardWithNewTiles) << &c - cases;
    }
}

TEST(LobbyGuestTest, NobodyIsKeptFromSpeakingByThoseWhoAlwaysHaveSomethingToSay) {
    std::list<Guest> guests{{"streak", LobbyWord::Result},
                            {"puzzle", LobbyWord::Result},
                            {"sale", LobbyWord::Reminder},
                            {"collector", LobbyWord::News}};
    std::string heard;
    for (int visit = 0; visit < 6; ++visit) heard += Heard(guests, {.time = Today + 5 * visit}) + " ";
    EXPECT_EQ(heard, "streak puzzle collector sale streak puzzle ");
}

}  // namespace
}  // namespace vantrel
