#include "game/shell/start/app_states.h"

#include "engine/storage/preferences.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/platform/device_service.h"
#include "framework/platform/localization_service.h"
#include "framework/platform/sound_service.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "framework/ui/localized_text.h"
#include "game/events/collector/the_collector_feature.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/events/streak/base_streak_feature.h"
#include "game/events/symbols/yin_yang_feature.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/freebies/daily_freebies_feature.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/sales/sale_feature.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/debug/debug_features.h"
#include "game/ground/notifications/local_notifications_service.h"
#include "game/ground/states/state_ids.h"
#include "game/level/boost/zen_boost_feature.h"
#include "game/level/builder/level_builder_feature.h"
#include "game/level/difficulty/dynamic_difficulty_feature.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/quest/meta_quest_feature.h"
#include "game/lobby/screen/lobby_controller.h"
#include "game/pastimes/calendar/weekly_calendar_feature.h"
#include "game/pastimes/cookie/fortune_cookie_feature.h"
#include "game/pastimes/daily/daily_challenge_feature.h"
#include "game/pastimes/fortune/tiles_of_fortune_feature.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/pastimes/zen/zen_zone_feature.h"
#include "game/people/friends/invite_friends_feature.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/run/samurai_blitz_feature.h"
#include "game/people/support/like_us_feature.h"
#include "game/people/support/rate_us_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/update/game_update_feature.h"
#include "game/player/user/user_state_feature.h"
#include "game/shell/start/future_features.h"
#include "game/shell/start/pre_loader_feature.h"
#include "game/shell/start/privacy_policy_popup.h"
#include "game/shell/start/time_server.h"

namespace vantrel {

namespace {

EventCategory CategoryOf(const Result& result) {
    return result.Success() ? EventCategory::completed : EventCategory::failed;
}

std::map<std::string, std::string> ResultFor(const Result& result) {
    return {{"result", result.Success() ? "True" : "False"}};
}

}  // namespace

void LoginState::OnStateEnter(Done onComplete) {
    _onStateInitialized = std::move(onComplete);
    if (GetService<DeviceService>()->ProbablyNew())
        GetService<LocalNotificationsService>()->ScheduleInstallNotifications();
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
    if (!std::exchange(_isRunning, true)) _queue->Run("Initialize Login State");
}

void LoginState::AddSteps(OperationsQueue& queue) {
    // Each feature that is still to come has its step here already.
    const auto load = [this]<class TFeature>(TFeature*) {
        return [this](Done done) { GetFeature<TFeature>()->Load(std::move(done)); };
    };
    const auto none = [](Done done) { Report(done); };
    // Each step tells when it begins: that is how far players come before they tire of waiting.
    using Step = MarketingAnalyticsEvent;
    using Operation = OperationsQueue::Operation;
    const auto told = [this](Step step, Operation operation) {
        return [this, step, operation = std::move(operation)](Done done) {
            GetService<MarketingAnalyticsService>()->SendEvent(step);
            operation(std::move(done));
        };
    };
    const auto then = [&](const char* name, Step step, Operation operation) {
        queue.Then(name, told(step, std::move(operation)));
    };
    const auto also = [&](const char* name, Step step, Operation operation) {
        queue.And(name, told(step, std::move(operation)));
    };
    // The large loads tell their end too.
    const auto watched = [this](BIAnalyticsEvent event, Operation operation) {
        return [this, event, operation = std::move(operation)](Done done) {
            auto* analytics = GetService<IBIAnalyticsService>();
            analytics->Emit(event, EventCategory::intent);
            operation([analytics, event, done = std::move(done)](const Result& result) {
                analytics->Emit(event, CategoryOf(result));
                Report(done, result);
            });
        };
    };
    then("Login: EarlyInitAdsSDK", Step::early_init_ads, none);
    then("Login: InitDateTimeUtil", Step::init_date_utils, [this](Done done) {
        const auto* time = GetService<TimeServer>();
        DateTimeUtils::Init(*GetService<MonoService>(), time->Host, time->Port, std::move(done));
    });
    then("Login: LoadUserData", Step::load_user_data,
         [this](Done done) { GetFeature<UserStateFeature>()->LoadUserData(std::move(done)); });
    then("Login: Login", Step::login,
         [this](Done done) { GetService<LoginService>()->Login(std::move(done)); });
    queue.Then("Login: ConnectRealtime",
               [this](Done done) { GetService<AblyService>()->Connect(std::move(done)); });
    then("Login: FetchGameContent", Step::fetch_gc,
         [this](Done done) { GetFeature<GameContentFeature>()->Fetch(std::move(done)); });
    then("Login: InitMailbox", Step::init_mailbox,
         [this](Done done) { GetFeature<MailboxFeature>()->InitMailbox(std::move(done)); });
    then("Login: CheckForNewAppVersion", Step::check_for_new_version, [this](Done done) {
        auto* update = GetFeature<GameUpdateFeature>();
        UpdateType type{};
        if (!update->IsUpdateAvailable(type)) return Report(done);
        if (type == UpdateType::Optional) return update->ShowOptionalUpdatePopup(std::move(done));
        _isUpdateRequired = true;
        update->ShowForceUpdatePopup();
        Report(done, Result::Failure("App requires update!"));
    });
    then("Login: InitAdsSDK", Step::init_ads_sdk, load(static_cast<AdsFeature*>(nullptr)));
    then("Login: LoadDynamicDifficultyConfig", Step::load_dd_config,
         [this](Done done) { GetFeature<DynamicDifficultyFeature>()->LoadConfiguration(std::move(done)); });
    then("Login: UpdateInitialInventory", Step::upd_initial_inventory, [this](Done done) {
        const auto& inventory = GetFeature<GameContentFeature>()->Content().initialInventory.data;
        GetFeature<UserStateFeature>()->UpdateInitialInventory(inventory ? inventory->items
                                                                         : std::vector<ItemGameContent>());
        Report(done);
    });
    then("Login: ShowPrivacyPolicy", Step::show_accept_policy, [this](Done done) {
        _isPrivacyAccepted = GetFeature<LevelBuilderFeature>()->IsTestMode();
        if (_isPrivacyAccepted) return Report(done);
        // Everything else goes on while the player reads.
        PrivacyPolicyPopupController::Ask(*Factory().ServicesForControllers(), [this](const Result& result) {
            _isPrivacyAccepted = true;
            Report(std::exchange(_onPrivacyAccepted, {}), result);
        });
        Report(done);
    });
    then("Login: FetchShopData", Step::fetch_shop_data,
         watched(BIAnalyticsEvent::load_shop_data, load(static_cast<ShopFeature*>(nullptr))));
    then("Login: FetchDecorScenes", Step::fetch_decor_scenes,
         watched(BIAnalyticsEvent::load_scene_data,
                 [this](Done done) { GetFeature<SceneFeature>()->FetchDecorSceneData(std::move(done)); }));
    then("Login: FetchQuestData", Step::fetch_quest_data,
         watched(BIAnalyticsEvent::load_quest_data, load(static_cast<MetaQuestFeature*>(nullptr))));
    then("Login: FetchTilesData", Step::fetch_tiles_data, load(static_cast<TilesFactoryFeature*>(nullptr)));
    queue.Then("Login: FetchEGSData", none);
    then("Login: FetchYinYangData", Step::fetch_yy_data, [this](Done done) {
        GetFeature<YinYangFeature>()->Init();
        Report(done);
    });
    then("Login: FetchGameplayData", Step::fetch_gameplay_data,
         watched(BIAnalyticsEvent::load_gameplay_data,
                 [this](Done done) { GetFeature<GameplayFeature>()->FetchData(std::move(done)); }));
    queue.Then("Login: InitWinStreakFeatures", [this](Done done) {
        GetFeature<WinStreakFeature>()->Init();
        GetFeature<DragonStreakFeature>()->Init();
        GetFeature<TheCollectorFeature>()->Init();
        Report(done);
    });
    then("Login: FetchFTUEData", Step::fetch_ftue_data, none);
    queue.And("Login: PrepareLevelData",
              [this](Done done) { GetFeature<LevelFeature>()->LoadCurrentLevelConfig(std::move(done)); });
    also("Login: LoadAvatarFrames", Step::load_avatar_frames,
         [this](Done done) { GetFeature<EditProfileFeature>()->LoadProfileConfig(std::move(done)); });
    also("Login: FetchTapIntoItChallengeData", Step::fetch_tapii_challenge_data,
         load(static_cast<TapIntoItChallengeFeature*>(nullptr)));
    also("Login: FetchZenBoostData", Step::fetch_zenboost_data, none);
    also("Login: FetchChestData", Step::fetch_chest_data, none);
    also("Login: FetchPuzzleData", Step::fetch_puzzle_data,
         [this](Done done) { GetFeature<PuzzleEventFeature>()->FetchPuzzleData(std::move(done)); });
    queue.Then("Login: WaitForPrivacyPolicy", [this](Done done) {
        if (_isPrivacyAccepted) return Report(done);
        _onPrivacyAccepted = std::move(done);
    });
}

void LoginState::OnLoginComplete(const Result& result) {
    GetService<MarketingAnalyticsService>()->SendEvent(MarketingAnalyticsEvent::login_complete,
                                                       ResultFor(result));
    GetService<IBIAnalyticsService>()->Emit(BIAnalyticsEvent::login_state_completed, CategoryOf(result));
    Report(std::exchange(_onStateInitialized, {}), result);
    GetFeature<UserStateFeature>()->SetLastLogin();
    auto* builder = GetFeature<LevelBuilderFeature>();
    if (result.Success() && builder->IsTestMode()) return builder->GoToTestLevel();
    if (result.Success()) return Fsm().PerformTransition(StateTransitionId::ToLobby);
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
    auto* marketing = GetService<MarketingAnalyticsService>();
    marketing->SendEvent(MarketingAnalyticsEvent::lobby_state_start);
    for (BaseSaleFeature* sale : AllSales(*GetService<FeatureResolver>())) sale->CheckEventSchedule();
    if (_lobby) return Report(onComplete);
    auto* preLoader = GetFeature<PreLoaderFeature>();
    const auto queue = OperationsQueue::Create(GetService<TimerService>());
    auto lobby = Factory().Create<LobbyController>();
    queue->And("Lobby: Initialize", [lobby](Done done) { lobby->Initialize(std::move(done)); });
    queue->Finally([marketing, onComplete = std::move(onComplete)](const Result& result) {
        marketing->SendEvent(MarketingAnalyticsEvent::lobby_state_initialized, ResultFor(result));
        Report(onComplete, result);
    });
    _lobby = lobby;
    preLoader->TrackOperationQueueProgress(queue, GetFeature<UserStateFeature>()->IsFirstLogin()
                                                      ? PreLoaderFeature::LobbyStateFirstTimeProgressWeight
                                                      : PreLoaderFeature::LobbyStateProgressWeight);
    queue->Run("Initialize Lobby State");
}

void LobbyState::OnStateReady(const Result&) {
    const bool isCompleted = GetFeature<SceneFeature>()->IsCurrentSceneCompleted();
    GetService<IBIAnalyticsService>()->Emit(BIAnalyticsEvent::lobby_shown, EventCategory::completed,
                                            {{"scene_status", isCompleted ? "completed" : "in_progress"}});
    // Beginners learn by playing; the lobby is for those who have something to do there, or no life left.
    if (GetFeature<UserStateFeature>()->IsFirstLogin() && GetFeature<GameplayFeature>()->GoToGameplay())
        return;
    auto& lobby = static_cast<LobbyController&>(*_lobby);
    lobby.Open();
    // What was won and what is new fly to their places before anything covers them.
    GetFeature<MetaQuestFeature>()->BringCollectedTiles([this, &lobby] {
        lobby.WaitForIconJump([this] {
            const bool hasLeft = Fsm().CurrentState() != this || Fsm().IsTransitionActive();
            if (!hasLeft) ShowWhatWaits();
        });
    });
}

void LobbyState::ShowWhatWaits() {
    GetFeature<ZenZoneFeature>()->CheckEventSchedule();
    GetFeature<TilesOfFortuneFeature>()->CheckEventSchedule();
    GetFeature<FortuneCookieFeature>()->CheckEventSchedule();
    auto* popups = GetService<PopupService>();
    popups->ChangeBlockState(false);
    GetFeature<ShopFeature>()->HandleRestoredPurchases();
    if (GetFeature<DebugSkipAnimationFeature>()->Skips(DebugSkip::LobbyPopups)) return;
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::AppOpen);
    GetFeature<ChestItemFeature>()->ShowNextChest();
    GetFeature<InviteFriendsFeature>()->CheckAndShowInvitesPopup();
    // Each knows whether it is due. They come in this order, one after the other.
    GetFeature<PuzzleEventFeature>()->CheckAndShowPopup();
    GetFeature<YinYangFeature>()->CheckAndShowPopup();
    GetFeature<WinStreakFeature>()->CheckAndShowPopup();
    GetFeature<DragonStreakFeature>()->CheckAndShowPopup();
    GetFeature<DailyFreebiesFeature>()->CheckAndShowPopupIfReady();
    GetFeature<WeeklyCalendarFeature>()->CheckAndShowPopupIfReady();
    GetFeature<DailyChallengeFeature>()->CheckAndShowPopup();
    GetFeature<SamuraiBlitzFeature>()->CheckAndShowPopup();
    GetFeature<ZenBoostFeature>()->CheckAndShowPopup();
    GetFeature<RateUsFeature>()->CheckAndShowPopupIfReady();
    GetFeature<TilesOfFortuneFeature>()->CheckAndShowAnnouncePopup();
    GetFeature<ZenZoneFeature>()->CheckAndShowPopups();
    for (BaseSaleFeature* sale : AllSales(*GetService<FeatureResolver>())) sale->CheckAndShowPopup();
    GetFeature<FortuneCookieFeature>()->CheckAndShowPopupIfReady();
    GetFeature<TheCollectorFeature>()->CheckAndShowPopup();
    GetFeature<LikeUsFeature>()->CheckAndShowPopup();
    if (!popups->IsActiveAnyPopup() && !popups->IsLoadingAnyPopup())
        static_cast<LobbyController&>(*_lobby).ShowHints();
}

void LobbyState::HandleBackButton() { static_cast<LobbyController&>(*_lobby).LeaveGarden(); }

void LobbyState::OnStateExit() { static_cast<LobbyController&>(*_lobby).Close(); }

void GameplayState::OnStateEnter(Done onComplete) {
    GetService<IBIAnalyticsService>()->Emit(BIAnalyticsEvent::gameplay_state_start, EventCategory::completed);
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

void GameplayState::HandleBackButton() { GetFeature<GameOverFeature>()->ShowLeavePopup(); }

}  // namespace vantrel
