#include "apps/game/test_play.h"

#include <limits>
#include <stdexcept>

#include "engine/base/log.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/level/builder/level_builder_feature.h"
#include "game/level/levels/level_drawing.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/power_ups_feature.h"

namespace vantrel {

namespace {

constexpr double FrameTime = 1.0 / 60;

template <class T>
T& FeatureOfGame() {
    return *RunningServices::Find<FeatureResolver>()->Resolve<T>();
}

}  // namespace

TestPlay::TestPlay(const std::string& name, GameType gameType)
    : _level(ReadLevelFile(R"({"boards": [{"icons": 1, "layers": [["ooo"]]}]})")) {
    _options.data = std::filesystem::absolute(name);
    _options.served = SourceFolder() / "apps/game/served.json";
    std::filesystem::remove_all(_options.data);
    SetConsole(ConsoleLog::Nothing);
    _runtime.emplace(RunOptions{
        .data = _options.data, .content = ContentFolder(), .seed = 1, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(*_runtime);
    _session.emplace(*_runtime, _options, [this, gameType](Client& client) {
        client.Services().Resolve<FeatureResolver>()->Resolve<LevelBuilderFeature>()->SetTestLevel(_level,
                                                                                                   gameType);
    });
    _gameplay = &FeatureOfGame<GameplayFeature>();
    WaitForStart();
    _gameplay->SetMode(gameType, this);
    for (const PowerUpKind& powerUp : PowerUps)
        FeatureOfGame<PowerUpsFeature>().SetPowerUpUnlocked(powerUp.type);
}

GameplayController* TestPlay::Controller() const { return _gameplay->Controller(); }

GameplayView& TestPlay::View() const { return *Controller()->View(); }

void TestPlay::Begin(const LevelData& level) {
    _level = level;
    _end = End::None;
    _isBack = _isBoardLost = false;
    LimitTouches(std::numeric_limits<int>::max());
    _gameplay->PlayCurrentLevel();
}

void TestPlay::ComeBack() {
    _isBack = true;
    _gameplay->PlayCurrentLevel();
}

void TestPlay::ComeBackTo(const LevelData& changed) {
    _level = changed;
    ComeBack();
}

void TestPlay::WaitFor(const std::string& what, const std::function<bool()>& hasCome) {
    constexpr int longest = 60 * 60;
    for (int frame = 0; !hasCome(); ++frame) {
        if (frame == longest) throw std::runtime_error("Waited a minute for " + what);
        Frame();
    }
}

void TestPlay::WaitForStart() {
    WaitFor("a level to start", [this] { return Controller() && Controller()->IsLevelStarted(); });
}

void TestPlay::Frame() {
    _runtime->AwaitAnswers();
    _runtime->Step(FrameTime, FrameTime);
}

void TestPlay::Wait(float seconds) {
    for (int frame = static_cast<int>(double{seconds} / FrameTime); frame > 0; --frame) Frame();
}

void TestPlay::Press(Vec2 place) {
    _runtime->input.PointerDown(_runtime->scene, place);
    _runtime->input.PointerUp(_runtime->scene, place);
}

void TestPlay::Continue() {
    _end = End::None;
    _gameplay->ContinuePlayOnPrice();
}

}  // namespace vantrel
