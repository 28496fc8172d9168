#include <gtest/gtest.h>

#include "apps/game/test_play.h"
#include "engine/ui/button.h"
#include "framework/popups/popup_controller.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/events/collector/the_collector_feature.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/events/streak/base_streak_feature.h"
#include "game/events/symbols/yin_yang_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {
namespace {

/// What the server sends when a cycle has ended.
enum class Next { Same, Nothing, NoSteps, Off };

/// A player in the lobby, with something won in each event, looks at one of its windows while it ends.
class EndsTest : public testing::Test {
protected:
    EndsTest() {
        FeatureOf<UserStateFeature>().UserStateData()->currentLevel = 60;
        FeatureOf<GameplayFeature>().Leave();
        game.WaitFor("the lobby", [] { return Service<ClientFSM>().IsIn(StateId::Lobby); });
        game.WaitFor("all popups to go", [this] {
            Service<PopupService>().CloseAllPopups(PopupCloseCommand::Close);
            game.Wait(2);
            return !Service<PopupService>().IsActiveAnyPopup();
        });
        auto& streaks = FeatureOf<UserStateFeature>().Part<StreakRecord>();
        Add(&StreakSettings::winStreak, &WinStreakContent::milestones, streaks.winStreakEvent.endTime);
        Add(&StreakSettings::dragonStreak, &WinStreakContent::milestones, streaks.dragonStreakEvent.endTime);
        Add(&YinYangSettings::yinYangDash, &YinYangEventGameContent::milestones, symbols.State().endTime);
        Add(&PuzzleEventSettings::fragmentsOfClarity, &PuzzleEventGameContent::puzzles,
            FeatureOf<UserStateFeature>().Part<PuzzleEventRecord>().puzzleEventData.endTime);
        Add(&TheCollectorSettings::theCollector, &TheCollectorGameContent::tiers,
            collector.TheCollectorData().featureExpiresAt);
    }

    template <class T>
    static T& Service() {
        return *RunningServices::Find<T>();
    }
    template <class T>
    static T& FeatureOf() {
        return *Service<FeatureResolver>().Resolve<T>();
    }

    static std::vector<CycleEnd>& Ends() {
        return FeatureOf<UserStateFeature>().Part<CycleEndsRecord>().cycleEnds;
    }

    /// An event by its settings, what it has in them to win, and the end of its cycle in the record.
    template <class Part, class T, class Step>
    void Add(FeatureData<T> Part::*place, std::vector<Step> T::*steps, int64_t& recordedEnd) {
        auto& settings = FeatureOf<GameContentFeature>().GameContent(place);
        _events.push_back({recordedEnd, [=, this, &settings, shipped = settings](Next next) {
                               settings = shipped;
                               settings.nextUpdateAt = _end;
                               if (next == Next::Off) settings.data->active = false;
                               if (next == Next::NoSteps) ((*settings.data).*steps).clear();
                               if (next == Next::Nothing) settings.data.reset();
                           }});
    }
    void Send(Next next) {
        _end += 86'400'000;
        for (const Event& event : _events) event.send(next);
        FeatureOf<LevelFeature>().OnLevelUpdated.Raise(60);
    }

    /// Begins a cycle that nobody has heard of yet.
    void Begin() {
        Ends().clear();
        Send(Next::Same);
        collector.TheCollectorData().announced = false;
    }
    void WinSomething() {
        for (int i = 0; i < 12; ++i) {
            for (BaseStreakFeature* streak : {&pagoda, &dragon}) streak->IncreaseProgress();
            jigsaw.GivePuzzleRewardCheat();
        }
        symbols.AddCollectedSymbols(100);
        collector.AddCollectedTiles(1000);
    }
    /// Ends the time of all events. Then the server's answer comes.
    void End(Next next) {
        for (const Event& event : _events) event.recordedEnd = 1;
        for (CycleEnd& end : Ends()) end.endTime = 1;
        PressAll();
        Send(next);
        PressAll();
    }

    /// Presses all buttons of popups, but those that lead into a level or to a film. Whoever only wants to
    /// leave presses the cross where there is one.
    void PressAll(bool wantsToLeave = false) {
        std::vector<Ref<Button>> buttons;
        for (const auto& root : game.Game().scene.Roots()) {
            if (!root->Get<BasePopupView>() || !root->IsActive()) continue;
            const std::vector<Button*> all = root->GetAllBelow<Button>();
            const auto cross = std::ranges::find_if(
                all, [](const Button* button) { return button->Object().Name() == "close"; });
            if (wantsToLeave && cross != all.end())
                buttons.emplace_back(**cross);
            else
                buttons.insert(buttons.end(), all.begin(), all.end());
        }
        for (const auto& button : buttons) {
            if (!button || !game.Game().input.CanTouch(game.Game().scene, button->Object())) continue;
            const std::string& name = button->Object().Name();
            if (name != "play" && name != "watch") button->Click();
        }
    }
    /// Whether all popups are gone soon. The player takes what still comes out of a chest, hears how all
    /// events have ended, and that the next ones are on.
    bool IsLobbyFree() {
        for (int second = 0; second < 40; ++second) {
            game.Wait(1);
            if (!Service<PopupService>().IsActiveAnyPopup()) return true;
            PressAll(true);
        }
        return false;
    }

    TestPlay game{"ends_test"};
    BaseStreakFeature &pagoda = FeatureOf<WinStreakFeature>(), &dragon = FeatureOf<DragonStreakFeature>();
    YinYangFeature& symbols = FeatureOf<YinYangFeature>();
    PuzzleEventFeature& jigsaw = FeatureOf<PuzzleEventFeature>();
    TheCollectorFeature& collector = FeatureOf<TheCollectorFeature>();

private:
    struct Event {
        int64_t& recordedEnd;
        std::function<void(Next)> send;
    };
    std::vector<Event> _events;
    int64_t _end = ToUnixMs(DateTimeUtils::GetUtcNow());
};

TEST_F(EndsTest, WindowsGoWithTheirEventWhateverComesNext) {
    struct Window {
        std::string what;
        std::function<void()> open;
    };
    std::vector<Window> windows;
    for (LiveEventFeature* event :
         std::initializer_list<LiveEventFeature*>{&pagoda, &dragon, &symbols, &jigsaw, &collector}) {
        const std::string name = event->GiverName();
        windows.push_back({name + ", announced", [=] { event->CheckAndShowPopup(); }});
        windows.push_back({name, [=] { event->ShowEventPopup(); }});
        windows.push_back({name + ", explained", [=, this] {
                               event->ShowEventPopup();
                               game.Wait(0.2f);
                               event->ShowInfoPopup();
                           }});
        windows.push_back({name + ", with rewards", [=, this] {
                               WinSomething();
                               event->ShowEventPopup();
                           }});
    }
    windows.push_back({"a lost streak", [this] {
                           WinSomething();
                           pagoda.ResetProgress();
                           pagoda.ShowEventPopup();
                       }});
    windows.push_back({"all puzzles", [this] {
                           jigsaw.ShowEventPopup();
                           game.Wait(0.2f);
                           jigsaw.ShowPuzzleProgressPopup();
                       }});
    for (const auto& [what, open] : windows) {
        for (const Next next : {Next::Same, Next::Nothing, Next::NoSteps, Next::Off}) {
            for (const float seconds : {0.1f, 1.0f, 4.0f}) {
                SCOPED_TRACE(what + ", next " + std::to_string(static_cast<int>(next)) + ", after " +
                             std::to_string(seconds));
                Begin();
                open();
                game.Wait(seconds);
                EXPECT_TRUE(Service<PopupService>().IsActiveAnyPopup());
                End(next);
                ASSERT_TRUE(IsLobbyFree());
            }
        }
    }
}

TEST_F(EndsTest, ATouchBesideARewardDoesNotCloseIt) {
    auto& popups = Service<PopupService>();
    const auto closeAll = [&] {
        popups.CloseAllPopups(PopupCloseCommand::Close);
        game.WaitFor("all popups to close", [&] { return !popups.IsActiveAnyPopup(); });
    };
    const auto staysAfterTouch = [&] {
        game.Wait(2);
        const int popup = popups.GetTopActivePopupId();
        game.Press({0, 11.5f});
        game.Wait(1);
        const bool stays = popup >= 0 && popups.GetTopActivePopupId() == popup;
        closeAll();
        return stays;
    };
    Begin();
    symbols.AddCollectedSymbols(100);
    FeatureOf<UserStateFeature>().SaveUserData();
    Send(Next::Same);
    closeAll();
    symbols.CheckAndShowPopup();
    EXPECT_TRUE(staysAfterTouch()) << "of an event that has ended";
    Items coins, chest;
    coins._coins = {{5}};
    chest._chests = {{1, "", coins}};
    Service<InventoryService>().Deposit(chest);
    EXPECT_TRUE(staysAfterTouch()) << "in a chest";
    symbols.ShowInfoPopup();
    EXPECT_FALSE(staysAfterTouch()) << "it closes what only explains";
}

TEST_F(EndsTest, ButtonsShowWhatWasWonOnceNothingCoversThem) {
    Begin();
    symbols.AddCollectedSymbols(3);
    symbols.OnStateUpdated.Raise();
    for (int i = 0; i < 2; ++i) {
        collector.ShowEventPopup();
        game.Wait(2);
        EXPECT_EQ(symbols.GetLobbyProgress().gained, 3);
        Service<PopupService>().CloseAllPopups(PopupCloseCommand::Close);
        game.WaitFor("the window to close", [] { return !Service<PopupService>().IsActiveAnyPopup(); });
    }
    Service<PopupService>().ChangeBlockState(true);  // as while the player arrives
    game.Wait(2);
    EXPECT_EQ(symbols.GetLobbyProgress().gained, 3) << "popups are still to come";
    Service<PopupService>().ChangeBlockState(false);
    game.Wait(1);
    EXPECT_EQ(symbols.GetLobbyProgress().gained, 0);
}

}  // namespace
}  // namespace vantrel
