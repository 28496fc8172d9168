/*
 * Runs the app's states: signing in, the lobby and the play itself. Each entry builds a queue of
 * named steps, ties its progress to the loading screen where one is wanted, and reports through
 * the queue's Finally. A successful sign-in leads to the lobby, or straight to the test level in
 * test mode; a first-time player may be passed on from the lobby to play at once. The lobby is
 * built once and kept, while the gameplay screen is created on each entry.
 */
#include "game/shell/app_states.h"

#include "engine/storage/preferences.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/platform/localization_service.h"
#include "framework/platform/sound_service.h"
#include "framework/popups/popup_service.h"
#include "framework/popups/system_alerts_service.h"
#include "framework/states/fsm.h"
#include "framework/ui/localized_text.h"
#include "game/ads/ads_feature.h"
#include "game/builder/level_builder_feature.h"
#include "game/calendar/weekly_calendar_feature.h"
#include "game/clock/date_time_utils.h"
#include "game/content/game_content_feature.h"
#include "game/daily/daily_challenge_feature.h"
#include "game/garden/scene_feature.h"
#include "game/lobby/lobby_controller.h"
#include "game/login/login_service.h"
#include "game/mailbox/mailbox_feature.h"
#include "game/outcome/game_over_feature.h"
#include "game/play/gameplay_controller.h"
#include "game/play/gameplay_feature.h"
#include "game/profile/edit_profile_feature.h"
#include "game/progress/level_feature.h"
#include "game/shell/future_features.h"
#include "game/shell/pre_loader_feature.h"
#include "game/shell/privacy_policy_popup.h"
#include "game/shell/time_server.h"
#include "game/shop/shop_feature.h"
#include "game/states/state_ids.h"
#include "game/update/game_update_feature.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

void LoginState::OnStateEnter(Done onComplete) {
    _onStateInitialized = std::move(onComplete);
    _queue = OperationsQueue::Create(GetService<TimerService>(), true);
    AddSteps(*_queue);
    // Set before anything can start the queue, so that even a quick failure finds its handler.
    _queue->Finally([this](const Result& result) { OnLoginComplete(result); });
    auto* preLoader = GetFeature<PreLoaderFeature>();
    preLoader->TrackOperationQueueProgress(_queue, PreLoaderFeature::LoginStateProgressWeight);
    // Players don't wait for a button; developers choose their server first.
    _loginClick = preLoader->OnLoginClick.Add([this] { StartLogin(); });
    // Outside debug builds the sign-in starts by itself; in debug it waits for the click
    // subscribed to above.
    if (!Factory().ConfigsForControllers()->IsDebug()) StartLogin();
}

void LoginState::StartLogin() {
    // The click and the automatic start both end up here. The exchange lets the first one through
    // and ignores the rest, so the queue runs once.
    if (!std::exchange(_isRunning, true)) _queue->Run("Initialize Login State");
}

void LoginState::AddSteps(OperationsQueue& queue) {
    // Each feature that is still to come has its step here already.
    const auto load = [this]<class TFeature>(TFeature*) {
        return [this](Done done) { GetFeature<TFeature>()->Load(std::move(done)); };
    };
    // Reports at once, which keeps a step's name and place in the queue without any work.
    const auto none = [](Done done) { Report(done); };
    queue.Then("Login: EarlyInitAdsSDK", none);
    queue.Then("Login: InitDateTimeUtil", [this](Done done) {
        const auto* time = GetService<TimeServer>();
        DateTimeUtils::Init(*GetService<MonoService>(), time->Host, time->Port, std::move(done));
    });
    queue.Then("Login: LoadUserData",
               [this](Done done) { GetFeature<UserStateFeature>()->LoadUserData(std::move(done)); });
    queue.Then("Login: Login", [this](Done done) { GetService<LoginService>()->Login(std::move(done)); });
    queue.Then("Login: ConnectRealtime", none);
    queue.Then("Login: FetchGameContent",
               [this](Done done) { GetFeature<GameContentFeature>()->Fetch(std::move(done)); });
    queue.Then("Login: InitMailbox",
               [this](Done done) { GetFeature<MailboxFeature>()->InitMailbox(std::move(done)); });
    // Without an update the step passes. An optional one hands the step's callback to its popup,
    // so the queue waits for the answer. A required one fails the step, which ends the sign-in,
    // and leaves a flag so that OnLoginComplete does not blame the connection.
    queue.Then("Login: CheckForNewAppVersion", [this](Done done) {
        auto* update = GetFeature<GameUpdateFeature>();
        UpdateType type{};
        if (!update->IsUpdateAvailable(type)) return Report(done);
        if (type == UpdateType::Optional) return update->ShowOptionalUpdatePopup(std::move(done));
        _isUpdateRequired = true;
        update->ShowForceUpdatePopup();
        Report(done, Result::Failure("App requires update!"));
    });
    queue.Then("Login: InitAdsSDK", load(static_cast<AdsFeature*>(nullptr)));
    queue.Then("Login: LoadDynamicDifficultyConfig", load(static_cast<DynamicDifficultyFeature*>(nullptr)));
    // Needs both the record from LoadUserData and the content from FetchGameContent, so it has to
    // stay behind those steps. If the server sent no inventory, an empty list is handed on.
    queue.Then("Login: UpdateInitialInventory", [this](Done done) {
        const auto& inventory = GetFeature<GameContentFeature>()->Content().initialInventory.data;
        GetFeature<UserStateFeature>()->UpdateInitialInventory(inventory ? inventory->items
                                                                         : std::vector<ItemGameContent>());
        Report(done);
    });
    queue.Then("Login: ShowPrivacyPolicy", [this](Done done) {
        // Test mode counts as accepted, so no popup is shown and the waiting step at the end
        // passes.
        _isPrivacyAccepted = GetFeature<LevelBuilderFeature>()->IsTestMode();
        if (_isPrivacyAccepted) return Report(done);
        // Everything else goes on while the player reads.
        PrivacyPolicyPopupController::Ask(*Factory().ServicesForControllers(), [this](const Result& result) {
            // The player may answer before or after the queue reaches its last step. If before,
            // the flag lets that step pass; if after, the callback it stored is taken out here and
            // reported.
            _isPrivacyAccepted = true;
            Report(std::exchange(_onPrivacyAccepted, {}), result);
        });
        Report(done);
    });
    queue.Then("Login: FetchShopData", load(static_cast<ShopFeature*>(nullptr)));
    queue.Then("Login: FetchDecorScenes",
               [this](Done done) { GetFeature<SceneFeature>()->FetchDecorSceneData(std::move(done)); });
    queue.Then("Login: FetchQuestData", load(static_cast<MetaQuestFeature*>(nullptr)));
    queue.Then("Login: FetchTilesData", load(static_cast<TilesFactoryFeature*>(nullptr)));
    queue.Then("Login: FetchEGSData", none);
    queue.Then("Login: FetchYinYangData", load(static_cast<YinYangFeature*>(nullptr)));
    queue.Then("Login: FetchGameplayData",
               [this](Done done) { GetFeature<GameplayFeature>()->FetchData(std::move(done)); });
    queue.Then("Login: InitWinStreakFeatures", load(static_cast<WinStreakFeature*>(nullptr)));
    queue.Then("Login: FetchFTUEData", none);
    queue.And("Login: PrepareLevelData",
              [this](Done done) { GetFeature<LevelFeature>()->LoadCurrentLevelConfig(std::move(done)); });
    queue.And("Login: LoadAvatarFrames",
              [this](Done done) { GetFeature<EditProfileFeature>()->LoadProfileConfig(std::move(done)); });
    queue.And("Login: FetchTapIntoItChallengeData", load(static_cast<TapIntoItChallengeFeature*>(nullptr)));
    queue.And("Login: FetchZenBoostData", load(static_cast<ZenBoostFeature*>(nullptr)));
    queue.And("Login: FetchChestData", none);
    queue.And("Login: FetchPuzzleData", load(static_cast<PuzzleEventFeature*>(nullptr)));
    // Holds the sign-in back until the policy has been answered, so it must remain the last step.
    queue.Then("Login: WaitForPrivacyPolicy", [this](Done done) {
        if (_isPrivacyAccepted) return Report(done);
        _onPrivacyAccepted = std::move(done);
    });
}

void LoginState::OnLoginComplete(const Result& result) {
    // The exchange empties the member, so the state's entry cannot be reported a second time from
    // here.
    Report(std::exchange(_onStateInitialized, {}), result);
    GetFeature<UserStateFeature>()->SetLastLogin();
    auto* builder = GetFeature<LevelBuilderFeature>();
    if (result.Success() && builder->IsTestMode()) return builder->GoToTestLevel();
    if (result.Success()) return Fsm().PerformTransition(StateTransitionId::ToLobby);
    // The update popup is already up, and an alert about the connection would mislead.
    if (_isUpdateRequired) return;
    GetFeature<PreLoaderFeature>()->ShowNoInternetMessage();
    GetService<SystemAlertsService>()->ShowSmartAlertMessage(
        {Localized("No connection"),
         Localized("The garden cannot be reached. Please look after your connection."),
         Localized("Try again"), ""},
        [this](const Result&) { Fsm().Restart("the sign-in has failed"); });
}

LobbyState::~LobbyState() = default;

void LobbyState::OnStateEnter(Done onComplete) {
    // On a later entry the lobby still exists, so there is nothing to load and the state is ready
    // at once.
    if (_lobby) return Report(onComplete);
    auto* preLoader = GetFeature<PreLoaderFeature>();
    const auto queue = OperationsQueue::Create(GetService<TimerService>());
    auto lobby = Factory().Create<LobbyController>();
    queue->And("Lobby: Initialize", [lobby](Done done) { lobby->Initialize(std::move(done)); });
    queue->Finally(std::move(onComplete));
    _lobby = lobby;
    // Tracking is set up before Run, so that no progress is missed. A first login uses its own
    // weight.
    preLoader->TrackOperationQueueProgress(queue, GetFeature<UserStateFeature>()->IsFirstLogin()
                                                      ? PreLoaderFeature::LobbyStateFirstTimeProgressWeight
                                                      : PreLoaderFeature::LobbyStateProgressWeight);
    queue->Run("Initialize Lobby State");
}

void LobbyState::OnStateReady(const Result&) {
    // Beginners learn by playing; the lobby is for those who have something to do there, or no life left.
    if (GetFeature<UserStateFeature>()->IsFirstLogin() && GetFeature<GameplayFeature>()->GoToGameplay())
        return;
    static_cast<LobbyController&>(*_lobby).Open();
    ShowWhatWaits();
}

void LobbyState::ShowWhatWaits() {
    auto* popups = GetService<PopupService>();
    popups->ChangeBlockState(false);
    // Each knows whether it is due. They come in this order, one after the other.
    GetFeature<WeeklyCalendarFeature>()->CheckAndShowPopupIfReady();
    GetFeature<DailyChallengeFeature>()->CheckAndShowPopup();
    // A popup that is still loading is not active yet, so both are asked; otherwise hints could
    // appear just before it opens.
    if (!popups->IsActiveAnyPopup() && !popups->IsLoadingAnyPopup())
        static_cast<LobbyController&>(*_lobby).ShowHints();
}

void LobbyState::HandleBackButton() { static_cast<LobbyController&>(*_lobby).LeaveGarden(); }

// Closes the lobby without letting go of it, since the next entry uses it again.
void LobbyState::OnStateExit() { static_cast<LobbyController&>(*_lobby).Close(); }

void GameplayState::OnStateEnter(Done onComplete) {
    const auto queue = OperationsQueue::Create(GetService<TimerService>());
    auto& screen = CreateController<GameplayController>();
    queue->And("Gameplay: Initialize", [&screen](Done done) { screen.Initialize(std::move(done)); });
    queue->Finally(std::move(onComplete));
    auto* preLoader = GetFeature<PreLoaderFeature>();
    // A test level is reached without passing the lobby, so this queue fills the lobby's part of
    // the progress. A first login has a weight for play. Other players come from a lobby that is
    // already loaded, and nothing is tracked.
    if (GetFeature<LevelBuilderFeature>()->IsTestMode()) {
        preLoader->TrackOperationQueueProgress(queue, PreLoaderFeature::LobbyStateProgressWeight);
    } else if (GetFeature<UserStateFeature>()->IsFirstLogin()) {
        preLoader->TrackOperationQueueProgress(queue, PreLoaderFeature::GameplayFirstTimeProgressWeight);
    }
    queue->Run("Initialize Gameplay State");
}

// Going back asks through a popup first and does not leave the level at once.
void GameplayState::HandleBackButton() { GetFeature<GameOverFeature>()->ShowLeavePopup(); }

}  // namespace vantrel
