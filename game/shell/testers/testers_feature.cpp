/*
 * Puts up the testers' panel at the start and offers the commands that act on the game as a whole.
 * Commands returns closures that hold this feature, so they may run only while it lives. They look
 * up other features and services when they run, not when the list is built. Outside testers'
 * builds Initialize leaves the panel unmade.
 */
#include "game/shell/testers/testers_feature.h"

#include "engine/storage/preferences.h"
#include "framework/client/client.h"
#include "framework/controllers/controller_factory.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/level/play/ftue_records.h"
#include "game/level/progress/level_feature.h"
#include "game/lobby/settings/settings_feature.h"
#include "game/people/support/support_records.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"
#include "game/shell/testers/tester_commands_feature.h"

namespace vantrel {

void TestersFeature::Initialize() {
    if (!Configs()->IsForTesters()) return;
    _debugView = GetService<ControllerFactory>()->CreateView<DebugView>("DebugView");
    if (_debugView) _debugView->Object().KeepAcrossScenes();
}

void TestersFeature::SkipTutorial() {
    auto* user = GetFeature<UserStateFeature>();
    user->Part<SupportRecord>().nextRateUsShowAtLevel = -1;
    FTUEData& seen = user->Part<FTUERecord>().ftueData;
    seen.sceneUpdated = seen.metaQuest = seen.dailyChallenge = seen.zenBoostActivated = true;
    _preferences.SetInt("garden_tutorial_pt1", 1);
    // Emptied before it is filled, so that running the command twice lists no kind twice.
    seen.unlockedPowerUps.clear();
    for (const PowerUpKind& powerUp : PowerUps) seen.unlockedPowerUps.push_back(powerUp.type);
    seen.unlockMechanicsPopup.clear();
    // Walks the described names of the enum, so that a newly described kind counts as explained
    // without a change here.
    for (const EnumInfo::Name& kind : static_cast<const EnumInfo&>(TypeOf<SpecialTileType>()).names)
        seen.unlockMechanicsPopup.push_back(static_cast<int>(kind.value));
    // The level comes after the marks, so that whatever reacts to the new level already finds the
    // explanations seen.
    GetFeature<LevelFeature>()->SetLevel(50);
    GetFeature<SettingsFeature>()->BackToLobby();
}

std::vector<TesterCommand> TestersFeature::Commands() {
    return {{"skip_tutorial", "goes to level 50, with everything explained",
             [this](const std::string&) { SkipTutorial(); }},
            {"infinite_lives", "N: lives without end for so many seconds more",
             [this](const std::string& seconds) {
                 GetFeature<LifeItemFeature>()->SetInfiniteFor(NumberIn(seconds));
             }},
            {"vb", "how strongly the phone vibrates, to be tried and changed",
             [this](const std::string&) { _debugView->ShowVibrationDebugger(); }},
            {"currency_anim", "lets some coins fly",
             [this](const std::string&) { _debugView->DisplayCurrencyAnimation(); }},
            {"help", "this list",
             [this](const std::string&) {
                 // The list is gathered from all features, this one included, so help also shows
                 // itself.
                 for (const TesterCommand& command : GetFeature<TesterCommandsFeature>()->All())
                     _debugView->DisplayTextCommand(command.name + " " + command.help);
             }},
            {"reset_data", "begins anew, as another player", [this](const std::string&) {
                 // The wiped preferences are written out and the login is forgotten before the
                 // restart, so that the new start finds neither.
                 _preferences.DeleteAll();
                 _preferences.SaveNow();
                 GetService<LoginService>()->ForgetPlayer();
                 Client::RestartApplication("The data were reset");
             }}};
}

void TestersFeature::Dispose() {
    // There is no view when Initialize returned early or could not create one.
    if (_debugView) _debugView->DestroyView();
    BaseFeature::Dispose();
}

}  // namespace vantrel
