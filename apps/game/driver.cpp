#include "apps/game/driver.h"

#include <cmath>
#include <csignal>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <map>
#include <set>
#include <sstream>
#include <thread>

#include <unistd.h>

#include "apps/game/game_process.h"
#include "apps/game/impatient_finger.h"
#include "apps/game/level_player.h"
#include "apps/game/options.h"
#include "engine/base/contains.h"
#include "engine/device/link_value.h"
#include "engine/input/keys.h"
#include "engine/records/json.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/ui/button.h"
#include "framework/core/debugger.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/running_services.h"
#include "framework/flow/time_utils.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/view_name.h"
#include "game/player/user/user_state_feature.h"
#include "game/shell/testers/tester_commands_feature.h"
#include "standin/late_answer.h"
#include "standin/schedule.h"

namespace vantrel {

namespace {

constexpr double FrameTime = 1.0 / 60;
constexpr int ReactionFrames = 8;
constexpr double Patience = 60;  ///< seconds of the game's time that a line may take

/// The game's side of the conversation.
class Player {
public:
    Player(Runtime& runtime, bool isImpatient) : _runtime(runtime) {
        if (isImpatient) _impatience.emplace(runtime);
    }

    /// What went wrong, nothing when all is well.
    std::string Do(const std::string& line) {
        std::string fault = Obey(line);
        return fault.empty() && _impatience ? _impatience->Fault() : fault;
    }

    /// The names of what is on the screen, for the message about a failed line.
    std::string Shown() const {
        std::string names;
        for (const auto& root : _runtime.scene.Roots()) {
            if (root->IsActive()) names += (names.empty() ? "" : ", ") + ViewNameOf(*root);
        }
        return names;
    }

private:
    std::string Obey(const std::string& line) {
        std::istringstream words(line);
        std::string what, argument;
        words >> what;
        std::getline(words >> std::ws, argument);
        if (what == "wait") return Wait(argument);
        if (what == "tap") return Tap(argument);
        if (what == "twice") return TapTwice(argument);
        if (what == "blind") return TapBlindly(argument);
        if (what == "shot") return Shoot(argument);
        if (what == "back") return PressBack();
        if (what == "circle") return DrawCircle();
        if (what == "type") return Type(argument);
        if (what == "open") return Open(argument);
        if (what == "win") return Level().Win();
        if (what == "lose") return Level().Lose();
        if (what == "look") return Look(argument);
        if (what == "expect") return Expect(argument);
        if (what == "tester") return Test(argument);
        if (what == "fumble") return Fumble(std::atoi(argument.c_str()));
        if (what == "away") return LeaveFor(std::atof(argument.c_str()));
        if (what == "kill") return Kill(std::atoi(argument.c_str()));
        if (what == "doom") return Doom(std::atof(argument.c_str()));
        if (what == "clear") return Clear();
        if (what == "pace") return Pace(std::atoi(argument.c_str()));
        if (what == "maybe") return Try(argument);
        return "there is no such command";
    }

    void Frame() {
        Step(FrameTime, FrameTime);
        if (_impatience) _impatience->AfterFrame();
    }

    /// Sets the time of the game's own servers first: what they hold back until then comes in this step.
    void Step(double seconds, double realSeconds) {
        StepNowMs(ToUnixMs(_runtime.clock.UtcNow()) + static_cast<int64_t>(realSeconds * 1000));
        _runtime.AwaitAnswers(LateAnswer::CountHeld);
        if (_framesToLive > 0 && --_framesToLive < 1) DieWithin(std::exchange(_framesToLive, 0));
        _runtime.Step(seconds, realSeconds);
    }

    /// Saving takes a few milliseconds, and another thread may end the process in the middle of it.
    static void DieWithin(double share) {
        const auto wait = std::chrono::microseconds(static_cast<int64_t>(share * 20'000));
        std::thread([wait] {
            std::this_thread::sleep_for(wait);
            Die(GameProcess::Doomed);
        }).detach();
    }

    /// Says so first, to tell it from a crash.
    static void Die(const std::string& lastWord) {
        (void)!write(STDOUT_FILENO, (lastWord + "\n").c_str(), lastWord.size() + 1);
        kill(getpid(), SIGKILL);
    }

    LevelPlayer Level() {
        return {_runtime, [this] {
                    for (int i = 0; i < _pace; ++i) Frame();
                }};
    }

    /// Steps until the condition holds. False when patience has run out.
    bool Until(const std::function<bool()>& condition) {
        for (double waited = 0; !condition(); waited += FrameTime) {
            if (waited > _patience || _runtime.IsQuitting()) return false;
            Frame();
        }
        return true;
    }

    /// Something that can be seen now and that will do: from front to back the first object, or the first
    /// field of a component, with this name.
    SceneObject* Find(const std::string& name, const std::function<bool(SceneObject&)>& willDo) {
        _runtime.order.Refresh(_runtime.scene);
        const auto& entries = _runtime.order.Entries();
        for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
            for (SceneObject* object = &entry->drawable->Object(); object; object = object->Parent()) {
                const bool isCalledSo =
                    object->Name() == name || (!object->Parent() && ViewNameOf(*object) == name);
                if (isCalledSo && willDo(*object)) return object;
                for (const auto& component : object->Components()) {
                    const FieldInfo* field = component->Class().fields->Find(name);
                    if (!field || field->type().kind != TypeKind::Link) continue;
                    SceneObject* target = static_cast<const LinkInfo&>(field->type())
                                              .object(field->In(static_cast<const void*>(component.get())));
                    if (target && target->IsActive() && willDo(*target)) return target;
                }
            }
        }
        return nullptr;
    }

    /// What can be tapped in the topmost view that has buttons, for whoever has misspelt one.
    std::string Buttons() {
        const auto& entries = _runtime.order.Entries();
        for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
            const SceneObject& seen = entry->drawable->Object();
            const SceneObject& view = seen.GetTopParent() ? *seen.GetTopParent() : seen;
            std::set<std::string> names;
            for (const Button* button : view.GetAllBelow<Button>()) {
                if (button->Object().IsActive()) names.insert(button->Object().Name());
            }
            // The testers' panel lies in front of everything, and is hardly ever meant.
            if (names.empty() || ViewNameOf(view) == "DebugView") continue;
            std::string all = ViewNameOf(view) + " has these buttons:";
            for (const std::string& name : names) all += " " + name;
            return all;
        }
        return "there is no button";
    }

    std::string Wait(const std::string& name) {
        char* end = nullptr;
        const double seconds = std::strtod(name.c_str(), &end);
        if (end != name.c_str() && *end == '\0') {
            for (double passed = 0; passed < seconds; passed += FrameTime) Frame();
            return {};
        }
        const auto isThere = [&] {
            const SceneObject* found = Find(name, [](SceneObject&) { return true; });
            if (found) _places[name] = PlaceOf(*found);
            return found != nullptr;
        };
        return Until(isThere) ? "" : "it never came";
    }

    static Vec2 PlaceOf(const SceneObject& object) {
        return object.Rect() ? object.Rect()->WorldCenter() : object.WorldPosition().XY();
    }

    std::string Tap(const std::string& name) {
        std::string obstacle;
        const auto canBeTouched = [&](SceneObject& object) {
            _place = PlaceOf(object);
            const SceneObject* cover = _runtime.input.CoverOf(_runtime.scene, object);
            if (cover) obstacle = cover->Name() + " covers it";
            const auto* button = object.Get<Button>();
            return !cover && (!button || button->IsInteractable()) &&
                   _runtime.input.ElementAt(_runtime.scene, _place);
        };
        Ref<SceneObject> target;
        const auto rests = [&] {
            if (!Find(name, canBeTouched)) return false;
            const Vec2 place = _place;
            for (int frame = 0; frame < ReactionFrames; ++frame) Frame();
            target = Find(name, canBeTouched);
            if (target && _place == place) return true;
            obstacle = "it never rests";
            return false;
        };
        if (!Until(rests)) return obstacle.empty() ? "it is not there; " + Buttons() : obstacle;
        Press();
        constexpr int mostAgain = 4;
        for (int i = 0; _impatience && i < mostAgain && target && target->IsActive() && canBeTouched(*target);
             ++i)
            Press();
        return {};
    }

    std::string TapTwice(const std::string& argument) {
        std::istringstream words(argument);
        double seconds = 0;
        std::string name;
        words >> seconds >> name;
        if (std::string fault = Tap(name); !fault.empty()) return fault;
        constexpr double tapTime = 3 * FrameTime;
        for (double passed = tapTime; passed < seconds; passed += FrameTime) Frame();
        Press();
        return {};
    }

    std::string TapBlindly(const std::string& name) {
        const auto known = _places.find(name);
        if (known == _places.end()) return "there was no \"wait\" for it before";
        _place = known->second;
        Press();
        return {};
    }

    void Press() {
        _runtime.input.PointerDown(_runtime.scene, _place);
        Frame();
        Frame();
        _runtime.input.PointerUp(_runtime.scene, _place);
        Frame();
    }

    /// An impatient player's run takes no pictures: they would need most of its time.
    std::string Shoot(const std::string& file) {
        return _impatience || WritePng(file, _runtime.TakePicture()) ? "" : "the picture can't be written";
    }

    /// A key by its name, or else a text.
    std::string Type(const std::string& keys) {
        static const std::map<std::string, char> names{
            {"Enter", Keys::Enter}, {"Tab", Keys::Tab}, {"Delete", Keys::Delete}, {"Right", Keys::Right},
            {"Left", Keys::Left},   {"Up", Keys::Up},   {"Down", Keys::Down}};
        const auto named = names.find(keys);
        if (keys.starts_with("Ctrl+")) {
            _runtime.input.TextEntered(std::string(1, Keys::Control(keys.back())));
        } else {
            _runtime.input.TextEntered(named == names.end() ? keys : std::string(1, named->second));
        }
        Frame();
        return {};
    }

    std::string Pace(int frames) {
        _pace = std::max(frames, 1);
        return {};
    }

    std::string Clear() {
        auto* popups = RunningServices::Find<PopupService>();
        if (!popups) return "there are no popups yet";
        popups->CloseAllPopups(PopupCloseCommand::Close);
        return Until([&] { return !popups->IsActiveAnyPopup(); }) ? "" : "a popup stays open";
    }

    std::string PressBack() {
        _runtime.input.BackPressed();
        Frame();
        return {};
    }

    std::string Open(const std::string& link) {
        if (!IsDeepLink(link)) return "no link to the game";
        _runtime.device.SetLaunchUrl(link);
        Frame();
        return {};
    }

    std::string DrawCircle() {
        constexpr int steps = 24;
        constexpr float radius = 2.5f, whole = 6.2832f;
        const auto place = [](int step) {
            const float angle = whole * static_cast<float>(step) / steps;
            return Vec2{std::cos(angle), std::sin(angle)} * radius;
        };
        _runtime.input.PointerDown(_runtime.scene, place(0));
        for (int step = 1; step <= steps; ++step) {
            _runtime.input.PointerMoved(_runtime.scene, place(step));
            Frame();
        }
        _runtime.input.PointerUp(_runtime.scene, place(steps));
        Frame();
        return {};
    }

    /// Notes a value of the player's record, wherever in it the name stands.
    std::string Look(const std::string& name) {
        const auto* features = RunningServices::Find<FeatureResolver>();
        const auto* user = features ? features->Resolve<UserStateFeature>()->UserStateData() : nullptr;
        Value record;
        if (!user || !FromJson(ToJson(*user), record)) return "there is no record yet";
        const Value* found = FindBelow(record, name);
        if (!found) return "the record has no " + name;
        _seen[name] = found->As<std::string>() ? *found->As<std::string>() : ToJson(*found);
        return {};
    }

    /// What is expected is the value, or with a sign its change since the last look.
    std::string Expect(const std::string& argument) {
        std::istringstream words(argument);
        std::string name, expected;
        words >> name >> expected;
        const std::string before = _seen[name];
        if (std::string fault = Look(name); !fault.empty()) return fault;
        const std::string& value = _seen[name];
        if (!expected.starts_with('+') && !expected.starts_with('-'))
            return value == expected ? "" : "it is " + value;
        if (before.empty()) return "there was no \"look\" at it before";
        const int64_t change = std::atoll(value.c_str()) - std::atoll(before.c_str());
        return change == std::atoll(expected.c_str()) ? "" : "it was " + before + ", and is " + value;
    }

    static std::string Test(const std::string& command) {
        const auto* features = RunningServices::Find<FeatureResolver>();
        if (!features) return "no game is on";
        const auto* commands = features->Resolve<TesterCommandsFeature>();
        const auto listed = command == "help" ? commands->All() : std::vector<TesterCommand>();
        for (const TesterCommand& each : listed) std::cerr << each.name << " " << each.help << "\n";
        return listed.empty() ? commands->Run(command) : "";
    }

    static const Value* FindBelow(const Value& value, const std::string& name) {
        if (const Value* found = value.Find(name)) return found;
        const auto* map = value.As<Value::Map>();
        for (size_t i = 0; map && i < map->size(); ++i) {
            if (const Value* found = FindBelow((*map)[i].second, name)) return found;
        }
        return nullptr;
    }

    /// Whatever a small child may do. The game must bear it.
    std::string Fumble(int seconds) {
        Random& chance = _runtime.random;
        for (double passed = 0; passed < seconds && !_runtime.IsQuitting();) {
            const auto place = [&] { return Vec2{chance.Range(-5.5f, 5.5f), chance.Range(-12.0f, 12.0f)}; };
            const Vec2 from = place(), to = chance.Range(0, 6) == 0 ? place() : from;
            _runtime.input.PointerDown(_runtime.scene, from);
            for (int step = 1; step <= 4; ++step, passed += FrameTime) {
                _runtime.input.PointerMoved(_runtime.scene,
                                            from + (to - from) * (static_cast<float>(step) / 4));
                Frame();
            }
            _runtime.input.PointerUp(_runtime.scene, to);
            if (chance.Range(0, 25) == 0) _runtime.input.BackPressed();
            for (int frame = chance.Range(0, 30); frame > 0; --frame, passed += FrameTime) Frame();
        }
        return {};
    }

    std::string Try(const std::string& line) {
        constexpr double soon = 4;
        _patience = soon;
        Do(line);
        _patience = Patience;
        return {};
    }

    /// The game is hidden, and stands still meanwhile.
    std::string LeaveFor(double seconds) {
        _runtime.OnFocusChanged.Raise(false);
        _runtime.SetPaused(true);
        Frame();  // it may have something to save and to send
        Step(0, seconds);
        _runtime.SetPaused(false);
        _runtime.OnFocusChanged.Raise(true);
        Frame();
        return {};
    }

    std::string Doom(double frames) {
        _framesToLive = std::max(frames, 1.0);
        return {};
    }

    std::string Kill(int frames) {
        for (int i = 0; i < frames; ++i) Frame();
        std::fflush(nullptr);
        Die(std::string(GameProcess::Killed) + " " + WriteDate(_runtime.clock.UtcNow()));
        return {};
    }

    Runtime& _runtime;
    std::optional<ImpatientFinger> _impatience;
    Vec2 _place;
    std::map<std::string, Vec2> _places;  ///< where "wait" saw things last
    double _patience = Patience;
    int _pace = 1;                             ///< frames of the game for one of a quick player
    double _framesToLive = 0;                  ///< 0 if no end is planned
    std::map<std::string, std::string> _seen;  ///< what each value was when the script last looked at it
};

}  // namespace

/// Reads options that a script asks for: `--environment qa --date "2026-12-24 10:00:00"`.
static bool AddOptions(const std::string& line, Options& options, std::string& error) {
    std::vector<std::string> all;
    std::istringstream words(line);
    for (std::string word; words >> std::quoted(word);) all.push_back(word);
    all.insert(all.end(), options.all.begin(), options.all.end());
    return ReadOptions(std::move(all), options, error);
}

/// An empty data folder for the script, so that it does not play in the player's own garden.
class OwnGarden {
public:
    OwnGarden() : _folder(TemporaryFolder() / "vantrel-XXXXXX") {
        if (!mkdtemp(_folder.data())) throw std::runtime_error(_folder + " can't be made.");
    }
    ~OwnGarden() {
        std::error_code error;
        std::filesystem::remove_all(_folder, error);
    }
    OwnGarden(const OwnGarden&) = delete;

    const std::string& Folder() const { return _folder; }

private:
    std::string _folder;
};

int Drive(Options options, const std::function<int(Options&)>& play) {
    std::ifstream script(options.drive);
    if (!script) {
        std::cerr << "The script " << options.drive.string() << " can't be read.\n";
        return 2;
    }
    signal(SIGPIPE, SIG_IGN);
    const auto fail = [&](const std::string& where, const std::string& fault) {
        std::cerr << options.drive.string() << ":" << where << ": " << fault << "\n";
        return 1;
    };
    const auto start = [&] {
        std::vector<std::string> words{"--driven"};
        words.insert(words.end(), options.all.begin(), options.all.end());
        Options driven;
        std::string error;
        return ReadOptions(std::move(words), driven, error) ? play(driven) : 2;
    };
    std::optional<OwnGarden> garden;
    std::unique_ptr<GameProcess> game;
    std::string line;
    for (int number = 1; std::getline(script, line); ++number) {
        if (line.find_first_not_of(" \t\r") == std::string::npos || line.starts_with('#')) continue;
        if (constexpr std::string_view with = "with "; !game && line.starts_with(with)) {
            std::string error;
            if (AddOptions(line.substr(with.size()), options, error)) continue;
            return fail(std::to_string(number), error);
        }
        if (!Contains(options.all, "--data"))
            options.all.insert(options.all.begin(), {"--data", garden.emplace().Folder()});
        if (!game) game = std::make_unique<GameProcess>(start);
        const std::string answer = game->Ask(line);
        if (answer == "ok") continue;
        if (answer == GameProcess::Doomed) return 0;
        if (!answer.starts_with(GameProcess::Killed))
            return fail(std::to_string(number) + ": " + line, answer.empty() ? "the game has ended" : answer);
        // The next process begins at the date of the last one, which may be days from now.
        options.all.insert(options.all.end(),
                           {"--date", answer.substr(std::string_view(GameProcess::Killed).size() + 1)});
        game = nullptr;
    }
    return !game || game->End() ? 0 : fail(" at the end", "the game has crashed");
}

int ObeyDriver(Runtime& runtime, bool isImpatient) {
    // Faults go to the console here, since a players' build only writes them to its files.
    const auto print = [](std::string_view fault, std::string_view metaData) {
        std::cerr << "error: " << fault << "\n" << metaData << "\n";
    };
    const Subscription errors = Debugger::OnErrorReceived.Add(
        [=](std::string_view message, std::string_view metaData, auto) { print(message, metaData); });
    const Subscription exceptions =
        Debugger::OnExceptionReceived.Add([=](const std::exception& failure, std::string_view metaData,
                                              auto) { print(failure.what(), metaData); });
    Player player(runtime, isImpatient);
    std::string line;
    while (std::getline(std::cin, line)) {
        std::string fault = player.Do(line);
        if (!fault.empty()) fault += "; shown: " + player.Shown();
        std::cout << (fault.empty() ? "ok" : fault) << std::endl;
    }
    runtime.OnQuit.Raise();
    return 0;
}

}  // namespace vantrel
