#include "apps/game/driver.h"

#include <cmath>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <thread>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "apps/game/level_player.h"
#include "apps/game/options.h"
#include "engine/device/link_value.h"
#include "engine/input/keys.h"
#include "engine/net/udp.h"
#include "engine/records/json.h"
#include "engine/runtime/runtime.h"
#include "engine/ui/button.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/running_services.h"
#include "framework/popups/popup_service.h"
#include "game/player/user/user_state_feature.h"
#include "game/shell/testers/tester_commands_feature.h"

namespace vantrel {

namespace {

constexpr double FrameTime = 1.0 / 60;
constexpr int ReactionFrames = 8;
constexpr double Patience = 60;  ///< seconds of the game's time that a line may take

/// The game in a process of its own, with a line to it and one back.
class GameProcess {
public:
    GameProcess(const Options& options, const std::string& program) {
        int toGame[2], fromGame[2];
        // Closed in every other game that starts now, or none of them would ever hear that its script has
        // ended.
        if (pipe2(toGame, O_CLOEXEC) != 0 || pipe2(fromGame, O_CLOEXEC) != 0)
            throw std::runtime_error("no pipes");
        // Ready before the fork: another thread may hold the memory's lock, and the child would wait for
        // ever.
        std::vector<std::string> arguments;
        // It comes before all other libraries, which a build with memory checks refuses unless told
        // otherwise.
        if (!options.date.empty())
            arguments = {"env", "ASAN_OPTIONS=verify_asan_link_order=0", "faketime", "-f",
                         "@" + options.date};
        arguments.insert(arguments.end(), {program, "--driven"});
        arguments.insert(arguments.end(), options.all.begin(), options.all.end());
        std::vector<char*> pointers;
        for (std::string& argument : arguments) pointers.push_back(argument.data());
        pointers.push_back(nullptr);
        _process = fork();
        if (_process == 0) {
            dup2(toGame[0], STDIN_FILENO);
            dup2(fromGame[1], STDOUT_FILENO);
            execvp(pointers[0], pointers.data());
            _exit(127);
        }
        close(toGame[0]);
        close(fromGame[1]);
        _to = fdopen(toGame[1], "w");
        _from = fdopen(fromGame[0], "r");
    }
    ~GameProcess() {
        std::fclose(_to);  // the game ends when nobody speaks to it any more
        std::fclose(_from);
        waitpid(_process, nullptr, 0);
    }

    /// Empty when the process has ended.
    std::string Ask(const std::string& line) {
        std::fprintf(_to, "%s\n", line.c_str());
        std::fflush(_to);
        std::string answer;
        for (int c = std::fgetc(_from); c != EOF && c != '\n'; c = std::fgetc(_from))
            answer += static_cast<char>(c);
        return answer;
    }

private:
    pid_t _process;
    FILE *_to, *_from;
};

/// The game's side of the conversation.
class Player {
public:
    explicit Player(Runtime& runtime) : _runtime(runtime) {}

    /// What went wrong, nothing when all is well.
    std::string Do(const std::string& line) {
        std::istringstream words(line);
        std::string what, argument;
        words >> what;
        std::getline(words >> std::ws, argument);
        if (what == "wait") return Wait(argument);
        if (what == "tap") return Tap(argument);
        if (what == "shot")
            return WritePng(argument, _runtime.TakePicture()) ? "" : "the picture can't be written";
        if (what == "back") return PressBack();
        if (what == "circle") return DrawCircle();
        if (what == "type") return Type(argument);
        if (what == "open") return Open(argument);
        if (what == "win") return Level().Win();
        if (what == "lose") return Level().Lose();
        if (what == "expect") return Expect(argument);
        if (what == "tester") return Test(argument);
        if (what == "fumble") return Fumble(std::atoi(argument.c_str()));
        if (what == "kill") return Kill(std::atoi(argument.c_str()));
        if (what == "doom") return Doom(std::atof(argument.c_str()));
        if (what == "clear") return Clear();
        if (what == "pace") return Pace(std::atoi(argument.c_str()));
        if (what == "maybe") return Try(argument);
        return "there is no such command";
    }

    /// What stands on the screen, for whoever reads why a script has failed.
    std::string Shown() const {
        std::string names;
        for (const auto& root : _runtime.scene.Roots()) {
            if (root->IsActive()) names += (names.empty() ? "" : ", ") + root->Name();
        }
        return names;
    }

private:
    /// While a question to the outside is open, the game's time waits for the answer, or equal runs would
    /// differ by the frames that it took. Each question ends by itself.
    void Frame() {
        while (_runtime.http.IsBusy() || UdpQuery::IsAnyOpen()) {
            _runtime.http.Wait(5);
            _runtime.http.Poll();
        }
        if (_framesToLive > 0 && --_framesToLive < 1) DieWithin(std::exchange(_framesToLive, 0));
        _runtime.Step(FrameTime, FrameTime);
    }

    /// Saving takes a few milliseconds, and another thread may end the process in the middle of it.
    static void DieWithin(double share) {
        const auto wait = std::chrono::microseconds(static_cast<int64_t>(share * 20'000));
        std::thread([wait] {
            std::this_thread::sleep_for(wait);
            kill(getpid(), SIGKILL);
        }).detach();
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
                if (object->Name() == name && willDo(*object)) return object;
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

    std::string Wait(const std::string& name) {
        char* end = nullptr;
        const double seconds = std::strtod(name.c_str(), &end);
        if (end != name.c_str() && *end == '\0') {
            for (double passed = 0; passed < seconds; passed += FrameTime) Frame();
            return {};
        }
        const auto isThere = [&] { return Find(name, [](SceneObject&) { return true; }) != nullptr; };
        return Until(isThere) ? "" : "it never came";
    }

    std::string Tap(const std::string& name) {
        std::string obstacle = "it is not there";
        const auto canBeTouched = [&](SceneObject& object) {
            _place = object.Rect() ? object.Rect()->WorldCenter() : object.WorldPosition().XY();
            const SceneObject* cover = _runtime.input.CoverOf(_runtime.scene, object);
            if (cover) obstacle = cover->Name() + " covers it";
            const auto* button = object.Get<Button>();
            return !cover && (!button || button->IsInteractable()) &&
                   _runtime.input.ElementAt(_runtime.scene, _place);
        };
        const auto rests = [&] {
            if (!Find(name, canBeTouched)) return false;
            const Vec2 place = _place;
            for (int frame = 0; frame < ReactionFrames; ++frame) Frame();
            if (Find(name, canBeTouched) && _place == place) return true;
            obstacle = "it never rests";
            return false;
        };
        if (!Until(rests)) return obstacle;
        _runtime.input.PointerDown(_runtime.scene, _place);
        Frame();
        Frame();
        _runtime.input.PointerUp(_runtime.scene, _place);
        Frame();
        return {};
    }

    /// A key by its name, or else a text.
    std::string Type(const std::string& keys) {
        static const std::map<std::string, char> names{{"Enter", Keys::Enter}, {"Delete", Keys::Delete},
                                                       {"Right", Keys::Right}, {"Left", Keys::Left},
                                                       {"Up", Keys::Up},       {"Down", Keys::Down}};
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
        return Until([&] { return !popups->IsActiveAnyPopup(); }) ? "" : "one stays";
    }

    std::string PressBack() {
        _runtime.input.BackPressed();
        Frame();
        return {};
    }

    std::string Open(const std::string& link) {
        if (!IsGameLink(link)) return "no link to the game";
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

    /// A value of the player's record, wherever in it the name stands.
    std::string Expect(const std::string& argument) {
        std::istringstream words(argument);
        std::string name, expected;
        words >> name >> expected;
        const auto* features = RunningServices::Find<FeatureResolver>();
        const auto* user = features ? features->Resolve<UserStateFeature>()->UserStateData() : nullptr;
        Value record;
        if (!user || !FromJson(ToJson(*user), record)) return "there is no record yet";
        const Value* found = FindBelow(record, name);
        if (!found) return "the record has no " + name;
        const std::string value = found->As<std::string>() ? *found->As<std::string>() : ToJson(*found);
        return value == expected ? "" : "it is " + value;
    }

    static std::string Test(const std::string& command) {
        const auto* features = RunningServices::Find<FeatureResolver>();
        return features ? features->Resolve<TesterCommandsFeature>()->Run(command) : "no game is on";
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

    std::string Doom(double frames) {
        _framesToLive = std::max(frames, 1.0);
        return {};
    }

    std::string Kill(int frames) {
        for (int i = 0; i < frames; ++i) Frame();
        std::fflush(nullptr);
        kill(getpid(), SIGKILL);
        return {};
    }

    Runtime& _runtime;
    Vec2 _place;
    double _patience = Patience;
    int _pace = 1;             ///< frames of the game for one of a quick player
    double _framesToLive = 0;  ///< 0 for no end in sight
};

}  // namespace

int Drive(const Options& options, const std::string& program) {
    std::ifstream script(options.drive);
    if (!script) {
        std::cerr << "The script " << options.drive.string() << " can't be read.\n";
        return 2;
    }
    signal(SIGPIPE, SIG_IGN);
    std::unique_ptr<GameProcess> game;
    std::string line;
    bool isDoomed = false;
    for (int number = 1; std::getline(script, line); ++number) {
        if (line.find_first_not_of(" \t\r") == std::string::npos || line.starts_with('#')) continue;
        if (!game) game = std::make_unique<GameProcess>(options, program);
        const std::string answer = game->Ask(line);
        isDoomed |= line.starts_with("doom");
        if (answer == "ok") continue;
        if (answer.empty() && isDoomed) return 0;
        if (answer.empty() && line.starts_with("kill")) {
            game = nullptr;
            continue;
        }
        std::cerr << options.drive.string() << ":" << number << ": " << line << ": "
                  << (answer.empty() ? "the game has ended" : answer) << "\n";
        return 1;
    }
    return 0;
}

int ObeyDriver(Runtime& runtime) {
    Player player(runtime);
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
