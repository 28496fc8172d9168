#include "game/shell/start/app_states.h"

#include "engine/base/clock.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/events/base/live_event_feature.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/notifications/local_notifications_service.h"
#include "game/ground/states/state_ids.h"
#include "game/level/boost/zen_boost_feature.h"
#include "game/level/builder/level_builder_feature.h"
#include "game/level/difficulty/dynamic_difficulty_feature.h"
#include "game/level/outcome/give_up_feature.h"
#include "game/level/outcome/level_complete_feature.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/ftue_feature.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/quest/meta_quest_feature.h"
#include "game/lobby/screen/lobby_controller.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/login/server_service.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/update/game_update_feature.h"
#include "game/player/user/unreadable_save.h"
#include "game/player/user/user_state_feature.h"
#include "game/shell/start/pre_loader_feature.h"
#include "game/shell/start/privacy_policy_popup.h"

namespace vantrel {

namespace {

EventCategory CategoryOf(const Result& result) {
    return result.Success() ? EventCategory::completed : EventCategory::failed;
}

using Operation = OperationsQueue::Operation;
using Step = MarketingAnalyticsEvent;

/// A step of the start's funnel: its event shows how far players come before they tire of waiting.
Operation Told(Step step, Operation operation) {
    return [step, operation = std::move(operation)](Done done) {
        TrackEvent(step);
        operation(std::move(done));
    };
}
void Then(OperationsQueue& queue, const char* name, Step step, Operation operation) {
    queue.Then(name, Told(step, std::move(operation)));
}
void Also(OperationsQueue& queue, const char* name, Step step, Operation operation) {
    queue.And(name, Told(step, std::move(operation)));
}

/// The large loads tell their end too.
Operation Watched(BIAnalyticsEvent event, Operation operation) {
    return [event, operation = std::move(operation)](Done done) {
        TrackEvent(event, EventCategory::intent);
        operation([event, done = std::move(done)](const Result& result) {
            TrackEvent(event, CategoryOf(result));
            Report(done, result);
        });
    };
}

/// For steps that have nothing to do but are still reported: the reports count the players who reach each
/// step.
void Nothing(const Done& done) { Report(done); }

std::map<std::string, std::string> ResultFor(const Result& result) {
    return {{"result", result.Success() ? "True" : "False"}};
}

}  // namespace

void LoginState::OnStateEnter(Done onComplete) {
    _onStateInitialized = std::move(onComplete);
    Preferences& preferences = *Factory().GetScene().Engine().preferences;
    if (!preferences.Has("first_launch")) {
        GetService<LocalNotificationsService>()->ScheduleInstallNotifications();
        TrackEvent(BIAnalyticsEvent::first_launch);
        preferences.SetInt("first_launch", 1);
    }
    _queue = OperationsQueue::Create(GetService<TimerService>(), true);
    AddSteps(*_queue);
    _queue->Finally([this](const Result& result) { OnLoginComplete(result); });
    auto* preLoader = GetFeature<PreLoaderFeature>();
    preLoader->TrackOperationQueueProgress(_queue, PreLoaderFeature::LoginStateProgressWeight);
    // Players don't wait for a button; developers choose their server first.
    _loginClick = preLoader->OnLoginClick.Add([this] { StartLogin(); });
    if (!Factory().ConfigsForControllers()->IsDebug()) StartLogin();
}

void LoginState::StartLogin() {
    if (!std::exchange(_opRunning, true)) _queue->Run("Initialize Login State");
}

template <class TFeature>
OperationsQueue::Operation LoginState::Load(void (TFeature::*operation)(Done)) const {
    return [this, operation](Done done) { (GetFeature<TFeature>()->*operation)(std::move(done)); };
}

void LoginState::AddSteps(OperationsQueue& queue) {
    AddSignIn(queue);
    AddSettings(queue);
    AddContent(queue);
    queue.Then("Login: WaitForPrivacyPolicy", [this](Done done) {
        if (_privacyAccepted) return Report(done);
        _onPrivacyAcceptedCallback = std::move(done);
    });
}

/// Who plays, and what the record on this device knows.
void LoginState::AddSignIn(OperationsQueue& queue) {
    Then(queue, "Login: EarlyInitAdsSDK", Step::early_init_ads, Load(&AdsFeature::EarlyInitAdsSDK));
    Then(queue, "Login: InitDateTimeUtil", Step::init_date_utils, [this](Done done) {
        constexpr int usualPort = 123;
        const int ownPort = GetService<ServerService>()->TimePort;
        DateTimeUtils::Init(*GetService<MonoService>(),
                            ownPort ? "127.0.0.1" : GetService<LoginService>()->TimeServer(),
                            ownPort ? ownPort : usualPort, std::move(done));
    });
    Then(queue, "Login: LoadUserData", Step::load_user_data, Load(&UserStateFeature::LoadUserData));
    Then(queue, "Login: Login", Step::login,
         [this](Done done) { GetService<LoginService>()->Login(std::move(done)); });
    queue.Then("Login: ConnectRealtime",
               [this](Done done) { GetService<AblyService>()->Connect(std::move(done)); });
}

/// What the server says about the game, and what the player has to say to it.
void LoginState::AddSettings(OperationsQueue& queue) {
    queue.Then("Login: WaitForContent", [this](Done done) {
        // Only our own server takes what it says from the content, of which something newer may just be
        // coming.
        if (GetService<ServerService>()->TimePort == 0) return Report(done);
        GetService<AssetBundlesService>()->DownloadAssetBundle("features", "",
                                                               [done](const Result&) { Report(done); });
    });
    Then(queue, "Login: FetchGameContent", Step::fetch_gc, Load(&GameContentFeature::Fetch));
    Then(queue, "Login: InitMailbox", Step::init_mailbox, Load(&MailboxFeature::InitMailbox));
    Then(queue, "Login: CheckForNewAppVersion", Step::check_for_new_version,
         [this](Done done) { CheckForNewAppVersion(std::move(done)); });
    Then(queue, "Login: InitAdsSDK", Step::init_ads_sdk, Load(&AdsFeature::InitAdsSDK));
    Then(queue, "Login: LoadDynamicDifficultyConfig", Step::load_dd_config,
         Load(&DynamicDifficultyFeature::LoadConfiguration));
    Then(queue, "Login: UpdateInitialInventory", Step::upd_initial_inventory, [this](Done done) {
        const auto& inventory = GetFeature<GameContentFeature>()->GameContent().initialInventory.data;
        GetFeature<UserStateFeature>()->UpdateInitialInventory(inventory ? inventory->items
                                                                         : std::vector<ItemGameContent>());
        Report(done);
    });
    Then(queue, "Login: ShowPrivacyPolicy", Step::show_accept_policy, [this](Done done) {
        ShowPrivacyPolicy();  // everything else goes on while the player reads
        Report(done);
    });
}

/// What each feature needs.
void LoginState::AddContent(OperationsQueue& queue) {
    Then(queue, "Login: FetchShopData", Step::fetch_shop_data,
         Watched(BIAnalyticsEvent::load_shop_data, Load(&ShopFeature::FetchProducts)));
    Then(queue, "Login: FetchDecorScenes", Step::fetch_decor_scenes,
         Watched(BIAnalyticsEvent::load_scene_data, Load(&SceneFeature::FetchDecorSceneData)));
    Then(queue, "Login: FetchQuestData", Step::fetch_quest_data,
         Watched(BIAnalyticsEvent::load_quest_data, Load(&MetaQuestFeature::FetchQuestData)));
    Then(queue, "Login: FetchTilesData", Step::fetch_tiles_data, Nothing);
    queue.Then("Login: FetchEGSData", Load(&LevelCompleteFeature::FetchEGSData));
    Then(queue, "Login: FetchYinYangData", Step::fetch_yy_data, Nothing);
    Then(queue, "Login: FetchGameplayData", Step::fetch_gameplay_data,
         Watched(BIAnalyticsEvent::load_gameplay_data, Load(&GameplayFeature::FetchData)));
    queue.Then("Login: InitWinStreakFeatures", [this](Done done) {
        for (LiveEventFeature* event : GetService<FeatureResolver>()->All<LiveEventFeature>()) event->Init();
        Report(done);
    });
    Then(queue, "Login: FetchFTUEData", Step::fetch_ftue_data, Load(&FTUEFeature::FetchData));
    queue.And("Login: PrepareLevelData", Load(&LevelFeature::LoadCurrentLevelConfig));
    Also(queue, "Login: LoadAvatarFrames", Step::load_avatar_frames,
         Load(&EditProfileFeature::LoadProfileConfig));
    Also(queue, "Login: FetchTapIntoItChallengeData", Step::fetch_tapii_challenge_data,
         Load(&TapIntoItChallengeFeature::LoadLevelConfig));
    Also(queue, "Login: FetchZenBoostData", Step::fetch_zenboost_data,
         Load(&ZenBoostFeature::FetchZenBoostConfig));
    Also(queue, "Login: FetchChestData", Step::fetch_chest_data, Nothing);
    Also(queue, "Login: FetchPuzzleData", Step::fetch_puzzle_data,
         Load(&PuzzleEventFeature::FetchPuzzleData));
}

void LoginState::CheckForNewAppVersion(Done done) {
    auto* update = GetFeature<GameUpdateFeature>();
    UpdateType type{};
    if (!update->IsUpdateAvailable(type)) return Report(done);
    if (type == UpdateType::Optional) return update->ShowOptionalUpdatePopup(std::move(done));
    _isUpdateRequired = true;
    update->ShowForceUpdatePopup();
    Report(done, Result::Failure("App requires update!"));
}

void LoginState::ShowPrivacyPolicy() {
    _privacyAccepted = GetFeature<LevelBuilderFeature>()->IsTestMode();
    if (_privacyAccepted) return;
    PrivacyPolicyPopupController::Ask(*Factory().ServicesForControllers(), [this](const Result& result) {
        _privacyAccepted = true;
        GetService<LocalNotificationsService>()->PlayerHasAgreed();
        Report(std::exchange(_onPrivacyAcceptedCallback, {}), result);
    });
}

void LoginState::OnLoginComplete(const Result& result) {
    TrackEvent(MarketingAnalyticsEvent::login_complete, ResultFor(result));
    TrackEvent(BIAnalyticsEvent::login_state_completed, CategoryOf(result));
    Report(std::exchange(_onStateInitialized, {}), result);
    auto* user = GetFeature<UserStateFeature>();
    // Whoever was away for long has come back only once the game is there.
    result.Success() ? user->SetLastLogin() : user->SaveUserData();
    auto* builder = GetFeature<LevelBuilderFeature>();
    if (result.Success() && builder->IsTestMode()) return builder->GoToTestLevel();
    if (result.Success()) return Fsm().PerformTransition(StateTransitionId::ToLobby);
    if (_isUpdateRequired) return;
    if (user->IsRecordLost()) return OfferNewBeginning();
    GetFeature<PreLoaderFeature>()->ShowNoInternetMessage();
    GetService<SystemAlertsService>()->ShowSmartAlertMessage(
        {"Something went wrong", "The garden doesn’t answer as it should. Please try again in a moment.",
         "Try again", ""},
        [this](const Result&) { Fsm().Restart("the sign-in has failed"); });
}

void LoginState::OfferNewBeginning() {
    auto* mono = GetService<MonoService>();
    // The alert also reports when the game ends. Then no further frame comes, and the record stays in place.
    const auto begin = [this, mono](const Result&) {
        mono->WaitForUpdateFrames(1, [this] {
            BackUpUnreadableSave(*Factory().GetScene().Engine().preferences);
            Fsm().Restart("the record can't be read");
        });
    };
    GetService<SystemAlertsService>()->ShowAlertMessage(
        {"A new beginning", "Your saved game can’t be read. It is put aside, and a new one begins.",
         "Continue", ""},
        begin);
}

LobbyState::~LobbyState() = default;

bool LobbyState::ClosePopupsOnEnter() const {
    return !GetFeature<LevelCompleteFeature>()->AllowPopupsTransitionToLobby();
}

bool LobbyState::CanBeInterrupted() const { return !GetService<PopupService>()->IsLogicallyBlocked(); }

void LobbyState::OnStateEnter(Done onComplete) {
    TrackEvent(MarketingAnalyticsEvent::lobby_state_start);
    if (_lobbyController) return Report(onComplete);
    auto* preLoader = GetFeature<PreLoaderFeature>();
    const auto queue = OperationsQueue::Create(GetService<TimerService>());
    _lobbyController = Factory().Create<LobbyController>();
    queue->And("Lobby: Initialize", [this](Done done) { _lobbyController->Initialize(std::move(done)); });
    queue->Finally([this, onComplete = std::move(onComplete)](const Result& result) {
        TrackEvent(MarketingAnalyticsEvent::lobby_state_initialized, ResultFor(result));
        Debugger::Log("Time to lobby: " + std::to_string(GetService<MonoService>()->GetClock().RealTime()));
        Report(onComplete, result);
    });
    preLoader->TrackOperationQueueProgress(queue, GetFeature<UserStateFeature>()->IsFirstLogin()
                                                      ? PreLoaderFeature::LobbyStateFirstTimeProgressWeight
                                                      : PreLoaderFeature::LobbyStateProgressWeight);
    queue->Run("Initialize Lobby State");
}

void LobbyState::OnStateReady(const Result&) {
    // Nothing comes up before the player sees where they are.
    if (_lobbyController->ReturnToLobby())
        GetFeature<PreLoaderFeature>()->Leave([this] { _lobbyController->WelcomePlayer(); });
}

void LobbyState::HandleBackButton() { _lobbyController->GoBack(); }

void LobbyState::OnStateExit() { _lobbyController->Close(); }

void GameplayState::OnStateEnter(Done onComplete) {
    TrackEvent(BIAnalyticsEvent::gameplay_state_start);
    const auto queue = OperationsQueue::Create(GetService<TimerService>());
    auto& screen = CreateController<GameplayController>();
    queue->And("Gameplay: Initialize", [&screen](Done done) { screen.Initialize(std::move(done)); });
    queue->Finally(std::move(onComplete));
    auto* preLoader = GetFeature<PreLoaderFeature>();
    if (GetFeature<LevelBuilderFeature>()->IsTestMode()) {
        preLoader->TrackOperationQueueProgress(queue, PreLoaderFeature::LobbyStateProgressWeight);
    } else if (GetFeature<UserStateFeature>()->IsFirstLogin()) {
        preLoader->TrackOperationQueueProgress(queue, PreLoaderFeature::GameplayFirstTimeProgressWeight);
    }
    queue->Run("Initialize Gameplay State");
}

void GameplayState::OnStateReady(const Result&) {
    GetFeature<PreLoaderFeature>()->Leave();
    if (std::exchange(_firstEntry, false))
        GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::AppOpen);
}

void GameplayState::HandleBackButton() { GetFeature<GiveUpFeature>()->ShowLeavePopup(); }

}  // namespace vantrel
