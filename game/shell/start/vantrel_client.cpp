#include "game/shell/start/vantrel_client.h"

#include "engine/runtime/runtime.h"
#include "framework/analytics/analytic_app_launched_event_handler.h"
#include "framework/analytics/analytic_service.h"
#include "framework/chat/components.h"
#include "framework/client/parts.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/debug/components.h"
#include "framework/effects/components.h"
#include "framework/flow/action_service.h"
#include "framework/flow/timer_service.h"
#include "framework/overlays/components.h"
#include "framework/popups/components.h"
#include "framework/popups/popup_service.h"
#include "framework/social/facebook_service.h"
#include "framework/social/social_network.h"
#include "framework/social/social_page.h"
#include "framework/states/fsm.h"
#include "framework/ui/components.h"
#include "framework/video/components.h"
#include "game/events/wing.h"
#include "game/goods/shop/shop_feature.h"
#include "game/goods/wing.h"
#include "game/ground/states/state_ids.h"
#include "game/ground/wing.h"
#include "game/level/outcome/give_up_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/wing.h"
#include "game/lobby/settings/settings_feature.h"
#include "game/lobby/wing.h"
#include "game/pastimes/wing.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/wing.h"
#include "game/player/login/login_service.h"
#include "game/player/login/server_service.h"
#include "game/player/wing.h"
#include "game/shell/start/app_states.h"
#include "game/shell/wing.h"

namespace vantrel {

namespace {

/// What buttons in views may ask for.
enum class ClientActions {
    None = 0,
    Logout = 10001,
    ReLoginAsFacebook = 10002,
    ShowProfileView = 10100,
    ShowSettingsMenu = 20000,
    ShowShop = 20100,
    Play = 30000,
    PlayDailyChallenge = 30001,
    Close = 30500
};
BOOST_DESCRIBE_ENUM(ClientActions, None, Logout, ReLoginAsFacebook, ShowProfileView, ShowSettingsMenu,
                    ShowShop, Play, PlayDailyChallenge, Close)

constexpr int MaxTransitionTimeMS = 8000;

template <class TState>
std::unique_ptr<FSMState> MakeState(StateId id, FSM& fsm, bool isBlockingPopups) {
    auto state = std::make_unique<TState>();
    state->Init(id, fsm, true, isBlockingPopups, MaxTransitionTimeMS);
    return state;
}

}  // namespace

Parts AllParts() {
    Parts parts;
    for (const auto open : {OpenGround, OpenPlayer, OpenGoods, OpenLevel, OpenLobby, OpenPeople, OpenPastimes,
                            OpenEvents, OpenShell})
        open(parts);
    return parts;
}

void VantrelClient::AddComponents(Runtime& runtime) {
    runtime.components.Add(AddFrameworkUiComponents);
    runtime.components.Add(AddEffectComponents);
    runtime.components.Add(AddPopupComponents);
    runtime.components.Add(AddOverlayComponents);
    runtime.components.Add(AddDebugComponents);
    runtime.components.Add(AddVideoComponents);
    runtime.components.Add(AddChatComponents);
    runtime.components.Add(AllParts().Components());
    // Code whose art is still to come can be tried all the same.
    runtime.views.SetPlainWidget("ExtendedButton", "GoButton");
}

void VantrelClient::InitializeAnalyticsProvider() {
    Services().Inject<IAnalyticsService>(std::make_shared<AnalyticService>(
        _runtime.preferences, _runtime.device.DataFolder() / "analytics.json", OnClientQuit));
    auto network = std::make_unique<SocialNetwork>(
        _runtime.http,
        [services = &Services()](const std::string& page, const std::string& who,
                                 std::function<void(bool)> onAnswer) {
            SocialPageController::Show(*services, page, who, std::move(onAnswer));
        },
        [services = &Services()](std::function<void()> goOn) {
            services->Resolve<TimerService>()->StartTimer(1, std::move(goOn));
        });
    const auto& facebook = Services().Inject<FacebookService>(
        std::make_shared<FacebookService>(std::move(network), _runtime.credentials, _server.social));
    Services().Inject<AnalyticAppLaunchedEventHandler>(
        std::make_shared<AnalyticAppLaunchedEventHandler>(_server.address, facebook.fbuid()));
}

void VantrelClient::InitializeGame() {
    // The garden lies behind the loading screen, where it can wait for newer pictures.
    Services().Resolve<AssetBundlesService>()->LoadView("Garden", "", nullptr,
                                                        [](const ResultOf<SceneObject*>&) {});
    Services().Inject<ServerService>(std::make_shared<ServerService>(_server.address, _server.timePort));
    AllParts().Inject(_runtime, Services());
    Services().Resolve<FeatureResolver>()->InitFeatures();
    InitializeClientActions();
    InitializeAppFSM();
}

void VantrelClient::InitializeAppFSM() {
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

void VantrelClient::InitializeClientActions() {
    auto* actions = Services().Resolve<ActionService>();
    auto* features = Services().Resolve<FeatureResolver>();
    auto* login = Services().Resolve<LoginService>();
    auto* popups = Services().Resolve<PopupService>();
    const auto bind = [actions](ClientActions id, std::function<void()> action) {
        actions->BindAction(id, std::function<void(Done)>([action = std::move(action)](Done done) {
                                action();
                                Report(done);
                            }));
    };
    // Both restart the game. In the middle of a level the player is asked first.
    bind(ClientActions::Logout, [features, login] {
        features->Resolve<GiveUpFeature>()->AskToInterrupt([login] { login->Logout(); });
    });
    bind(ClientActions::ReLoginAsFacebook, [features, login] {
        features->Resolve<GiveUpFeature>()->AskToInterrupt(
            [login] { login->ReLogin(LoginMethod::Facebook); });
    });
    bind(ClientActions::ShowProfileView,
         [features] { features->Resolve<EditProfileFeature>()->ShowProfilePopup(); });
    bind(ClientActions::ShowSettingsMenu,
         [features] { features->Resolve<SettingsFeature>()->ShowSettingsPopup(); });
    actions->BindAction<ClientActions, bool>(ClientActions::ShowShop,
                                             [features](const bool& onTop, Done done) {
                                                 features->Resolve<ShopFeature>()->ShowShop(onTop);
                                                 Report(done);
                                             });
    bind(ClientActions::Play, [features] { features->Resolve<GameplayFeature>()->GoToGameplay(); });
    bind(ClientActions::PlayDailyChallenge,
         [features] { features->Resolve<GameplayFeature>()->GoToGameplay(GameType::DailyChallenge); });
    actions->BindAction(ClientActions::Close, std::function<void(Done)>([popups](Done done) {
                            popups->CloseCurrent(PopupCloseCommand::Close, std::move(done));
                        }));
}

}  // namespace vantrel
