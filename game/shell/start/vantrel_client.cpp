#include "game/shell/start/vantrel_client.h"

#include "engine/runtime/runtime.h"
#include "framework/ads/ads_service.h"
#include "framework/analytics/analytics_service.h"
#include "framework/flow/action_service.h"
#include "framework/overlays/components.h"
#include "framework/platform/vibration_service.h"
#include "framework/popups/components.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "framework/ui/components.h"
#include "game/events/base/components.h"
#include "game/events/collector/components.h"
#include "game/events/collector/the_collector_feature.h"
#include "game/events/jigsaw/components.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/events/streak/base_streak_feature.h"
#include "game/events/streak/components.h"
#include "game/events/symbols/components.h"
#include "game/events/symbols/yin_yang_feature.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/components.h"
#include "game/goods/ads/garden_ad_network.h"
#include "game/goods/ads/no_ads_item_feature.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/chest/components.h"
#include "game/goods/freebies/components.h"
#include "game/goods/freebies/daily_freebies_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/goods/mailbox/components.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/milestones/milestone_progress.h"
#include "game/goods/notices/components.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/sales/components.h"
#include "game/goods/sales/sale_feature.h"
#include "game/goods/shop/components.h"
#include "game/goods/shop/play_money_store.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/debug/debug_features.h"
#include "game/ground/language/components.h"
#include "game/ground/language/localization_feature.h"
#include "game/ground/notifications/local_notifications_service.h"
#include "game/ground/states/state_ids.h"
#include "game/level/boost/components.h"
#include "game/level/boost/zen_boost_feature.h"
#include "game/level/builder/leave_popup.h"
#include "game/level/builder/level_builder_feature.h"
#include "game/level/difficulty/dynamic_difficulty_debug_view.h"
#include "game/level/difficulty/dynamic_difficulty_feature.h"
#include "game/level/outcome/components.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/outcome/level_complete_feature.h"
#include "game/level/outcome/level_processor_feature.h"
#include "game/level/play/components.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/power_ups_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/components.h"
#include "game/level/special/ftue_feature.h"
#include "game/lobby/collection/components.h"
#include "game/lobby/garden/components.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/menu/components.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"
#include "game/lobby/quest/components.h"
#include "game/lobby/quest/meta_quest_feature.h"
#include "game/lobby/screen/components.h"
#include "game/lobby/settings/components.h"
#include "game/lobby/settings/settings_feature.h"
#include "game/pastimes/calendar/components.h"
#include "game/pastimes/calendar/weekly_calendar_feature.h"
#include "game/pastimes/cookie/components.h"
#include "game/pastimes/cookie/fortune_cookie_feature.h"
#include "game/pastimes/daily/components.h"
#include "game/pastimes/daily/daily_challenge_feature.h"
#include "game/pastimes/fortune/components.h"
#include "game/pastimes/fortune/tiles_of_fortune_feature.h"
#include "game/pastimes/rush/coin_rush_feature.h"
#include "game/pastimes/rush/components.h"
#include "game/pastimes/taps/components.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/pastimes/zen/components.h"
#include "game/pastimes/zen/zen_zone_feature.h"
#include "game/people/friends/components.h"
#include "game/people/friends/invite_friends_feature.h"
#include "game/people/profile/components.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/ranks/components.h"
#include "game/people/ranks/leaderboard_feature.h"
#include "game/people/run/components.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/people/run/samurai_blitz_feature.h"
#include "game/people/support/components.h"
#include "game/people/support/contact_us_feature.h"
#include "game/people/support/like_us_feature.h"
#include "game/people/support/rate_us_feature.h"
#include "game/player/content/feature_flags_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/reports/bi_analytics_service.h"
#include "game/player/reports/firebase_service.h"
#include "game/player/update/game_update_feature.h"
#include "game/player/user/user_state_feature.h"
#include "game/shell/start/app_states.h"
#include "game/shell/start/future_features.h"
#include "game/shell/start/pre_loader_feature.h"
#include "game/shell/start/privacy_policy_popup.h"
#include "game/shell/start/time_server.h"

namespace vantrel {

namespace {

/// What buttons in views may ask for.
enum class ClientActions { None = 0, Logout = 10001, ShowSettingsMenu = 20000, Play = 30000, Close = 30500 };
BOOST_DESCRIBE_ENUM(ClientActions, None, Logout, ShowSettingsMenu, Play, Close)

constexpr int MaxTransitionTimeMS = 8000;

template <class... TFeatures>
void InjectAll(FeatureResolver& features) {
    (features.Inject<TFeatures>(std::make_shared<TFeatures>()), ...);
}

template <class... TFeatures>
void AddAll(InventoryService& inventory) {
    (inventory.AddFeature<TFeatures>(), ...);
}

/// Those of the features that can do this.
template <class TInterface, class... TFeatures>
std::vector<TInterface*> FindAll(const FeatureResolver& features) {
    std::vector<TInterface*> found{
        dynamic_cast<TInterface*>(static_cast<IFeatureService*>(features.Resolve<TFeatures>()))...};
    std::erase(found, nullptr);
    return found;
}

template <class TState>
std::unique_ptr<FSMState> MakeState(StateId id, FSM& fsm, bool isBlockingPopups) {
    auto state = std::make_unique<TState>();
    state->Init(id, fsm, true, isBlockingPopups, MaxTransitionTimeMS);
    return state;
}

void AddShellComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<DynamicDifficultyDebugView>(), &ClassOf<LeavePopupView>(),
                                   &ClassOf<PreLoaderView>(), &ClassOf<PrivacyPolicyPopupView>(),
                                   &ClassOf<UpdatePopupView>()});
}

}  // namespace

void VantrelClient::AddComponents(Runtime& runtime) {
    ComponentRegistry& components = runtime.components;
    components.Add(AddAdsComponents);
    components.Add(AddBoostComponents);
    components.Add(AddCalendarComponents);
    components.Add(AddChestComponents);
    components.Add(AddCollectionComponents);
    components.Add(AddCollectorComponents);
    components.Add(AddCookieComponents);
    components.Add(AddDailyComponents);
    components.Add(AddEventsComponents);
    components.Add(AddFortuneComponents);
    components.Add(AddFrameworkUiComponents);
    components.Add(AddFreebiesComponents);
    components.Add(AddFriendsComponents);
    components.Add(AddGardenComponents);
    components.Add(AddJigsawComponents);
    components.Add(AddLanguageComponents);
    components.Add(AddLobbyComponents);
    components.Add(AddMailboxComponents);
    components.Add(AddMenuComponents);
    components.Add(AddOutcomeComponents);
    components.Add(AddOverlayComponents);
    components.Add(AddNoticesComponents);
    components.Add(AddPlayComponents);
    components.Add(AddPopupComponents);
    components.Add(AddProfileComponents);
    components.Add(AddQuestComponents);
    components.Add(AddRanksComponents);
    components.Add(AddRunComponents);
    components.Add(AddRushComponents);
    components.Add(AddSalesComponents);
    components.Add(AddSettingsComponents);
    components.Add(AddShellComponents);
    components.Add(AddShopComponents);
    components.Add(AddSpecialTilesComponents);
    components.Add(AddStreakComponents);
    components.Add(AddSupportComponents);
    components.Add(AddSymbolsComponents);
    components.Add(AddTapsComponents);
    components.Add(AddZenComponents);
    // Code whose art is still to come can be tried all the same.
    runtime.views.SetPlainWidget("ExtendedButton", "GoButton");
}

void VantrelClient::InitializeAnalyticsProvider() {
    Services().Inject<IAnalyticsService>(
        std::make_shared<AnalyticsService>(_runtime.device.DataFolder() / "analytics.json", OnClientQuit));
}

void VantrelClient::InitializeGame() {
    _runtime.views.Create(_runtime.scene, "Garden", nullptr);
    InitializeServices();
    InitializeFeatures();
    InitializeActions();
    InitializeStates();
}

void VantrelClient::InitializeServices() {
    ServiceResolver& services = Services();
    services.Inject<InventoryService>(std::make_shared<InventoryService>());
    services.Inject<TimeServer>(std::make_shared<TimeServer>(_server.timeHost, _server.timePort));
    services.Inject<LoginService>(std::make_shared<LoginService>(_runtime.device, _runtime.preferences,
                                                                 _runtime.credentials, _server.address));
    services.Inject<FirebaseService>(std::make_shared<FirebaseService>());
    services.Inject<AblyService>(std::make_shared<AblyService>());
    services.Inject<LocalNotificationsService>(std::make_shared<LocalNotificationsService>(
        _runtime.preferences, [device = &_runtime.device](const std::string& title, const std::string& text) {
            device->Notify(title, text);
        }));
    services.Inject<IBIAnalyticsService>(std::make_shared<BIAnalyticsService>(_runtime.preferences));
    services.Inject<MarketingAnalyticsService>(std::make_shared<MarketingAnalyticsService>());
    services.Inject<VibrationService>(std::make_shared<VibrationService>());
    services.Inject<IAdNetwork>(std::make_shared<GardenAdNetwork>());
    services.Inject<AdsService>(std::make_shared<AdsService>());
    services.Inject<IAPService>(std::make_shared<PlayMoneyStore>(_runtime.preferences));
}

void VantrelClient::InitializeFeatures() {
    FeatureResolver& features = *Services().Resolve<FeatureResolver>();
    // Before the first screen, which shows its switches.
    features.Inject<DebugSkipAnimationFeature>(
        std::make_shared<DebugSkipAnimationFeature>(_runtime.preferences));
    InjectAll<PreLoaderFeature, SettingsFeature, ContactUsFeature>(features);
    features.Inject<LocalizationFeature>(std::make_shared<LocalizationFeature>(_runtime.preferences));
    features.Inject<LobbyHintsFeature>(std::make_shared<LobbyHintsFeature>(_runtime.preferences));
    features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(_runtime.preferences));
    features.Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(_runtime.preferences));
    InjectAll<SceneFeature, CurrencyAnimationEffectFeature, LevelFeature, TilesFactoryFeature,
              GameplayFeature, GameOverFeature, MetaQuestFeature, LevelCompleteFeature, ShopFeature,
              StateTransitionFeature, FTUEFeature, DailyChallengeFeature, ZenBoostFeature,
              SamuraiBlitzFeature, PremiumFeature, TapIntoItChallengeFeature, WeeklyCalendarFeature,
              DailyFreebiesFeature, DynamicDifficultyFeature, LevelBuilderFeature, TileMetaGameFeature,
              AdsFeature, RateUsFeature, PuzzleEventFeature, PowerUpsFeature, ZenZoneFeature,
              GameContentFeature, TilesOfFortuneFeature, YinYangFeature, StarterSaleFeature,
              BlossomSaleFeature, LunarSaleFeature, MailboxFeature, FortuneCookieFeature,
              LeaderboardSamuraiBlitzFeature, WinStreakFeature, DragonStreakFeature, InviteFriendsFeature,
              TheCollectorFeature, DebugActivateFeature, CoinRushFeature, LeaderboardFeature, LikeUsFeature,
              LevelProcessorFeature, GameUpdateFeature, FeatureFlagsFeature>(features);
    AddAll<CoinItemFeature, CloverItemFeature, LifeItemFeature, ChestItemFeature, UndoItemFeature,
           InfiniteUndoItemFeature, ShuffleItemFeature, InfiniteShuffleItemFeature, ThreeOutItemFeature,
           InfiniteThreeOutItemFeature, JokerItemFeature, InfiniteLivesItemFeature, NoAdsItemFeature,
           CrownItemFeature, PuzzlePieceItemFeature, YinYangItemFeature>(
        *Services().Resolve<InventoryService>());
    features.InitFeatures();
    features.Resolve<LevelCompleteFeature>()->Milestones =
        FindAll<IMilestoneProgress, MetaQuestFeature, YinYangFeature, TheCollectorFeature>(features);
    features.Resolve<GameOverFeature>()->AtStake =
        FindAll<IProgressAtStake, PuzzleEventFeature, ZenBoostFeature, WinStreakFeature, DragonStreakFeature>(
            features);
}

void VantrelClient::InitializeStates() {
    FSM& fsm = *Services().Resolve<ClientFSM>();
    auto login = MakeState<LoginState>(StateId::Login, fsm, false);
    login->AddTransition(StateTransitionId::ToLobby, StateId::Lobby);
    login->AddTransition(StateTransitionId::ToGameplay, StateId::Gameplay);
    auto lobby = MakeState<LobbyState>(StateId::Lobby, fsm, true);
    lobby->AddTransition(StateTransitionId::ToGameplay, StateId::Gameplay);
    auto gameplay = MakeState<GameplayState>(StateId::Gameplay, fsm, false);
    gameplay->AddTransition(StateTransitionId::ToLobby, StateId::Lobby);
    fsm.AddState(std::move(login));
    fsm.AddState(std::move(lobby));
    fsm.AddState(std::move(gameplay));
    fsm.SetInitialState(StateId::Login);
}

void VantrelClient::InitializeActions() {
    auto* actions = Services().Resolve<ActionService>();
    auto* features = Services().Resolve<FeatureResolver>();
    auto* login = Services().Resolve<LoginService>();
    auto* popups = Services().Resolve<PopupService>();
    actions->BindAction(ClientActions::Logout, std::function<void(Done)>([login](Done done) {
                            login->Logout();
                            Report(done);
                        }));
    actions->BindAction(ClientActions::ShowSettingsMenu, std::function<void(Done)>([features](Done done) {
                            features->Resolve<SettingsFeature>()->ShowSettingsPopup();
                            Report(done);
                        }));
    actions->BindAction(ClientActions::Play, std::function<void(Done)>([features](Done done) {
                            features->Resolve<GameplayFeature>()->GoToGameplay();
                            Report(done);
                        }));
    actions->BindAction(ClientActions::Close, std::function<void(Done)>([popups](Done done) {
                            popups->CloseCurrent(PopupCloseCommand::Close, std::move(done));
                        }));
}

}  // namespace vantrel
