/*
 * Puts the game together on top of the engine's Runtime and takes it apart again. Start goes in
 * stages: core services started by hand, then debug services and the rest, then the wiring between
 * runtime, services and actions, and at last the game. QuitApplication goes from what is on the
 * screen down to the services. RestartApp covers the screen, quits and hands over to `onRestart`.
 * `_baseInstance` admits one running client at a time, while `_isQuitting` and `_isRestarting` let
 * a client quit and restart once.
 */
#include "framework/client/client.h"

#include "engine/runtime/runtime.h"
#include "framework/analytics/analytics_events.h"
#include "framework/attribution/apps_flyer_service.h"
#include "framework/attribution/deep_link_service.h"
#include "framework/attribution/local_attribution.h"
#include "framework/chat/chat_service.h"
#include "framework/client/connection_service.h"
#include "framework/client/reload_service.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/content/background_download_asset_bundles_service.h"
#include "framework/controllers/loading_screen.h"
#include "framework/core/command.h"
#include "framework/core/debugger.h"
#include "framework/core/feature_resolver.h"
#include "framework/debug/back_office_users_service.h"
#include "framework/debug/debug_panel_service.h"
#include "framework/debug/email_service.h"
#include "framework/debug/error_alert_service.h"
#include "framework/debug/frame_rate_service.h"
#include "framework/debug/text_collect_service.h"
#include "framework/debug/udp_logger_service.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/action_service.h"
#include "framework/flow/io_service.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/operations_queue.h"
#include "framework/flow/timer_service.h"
#include "framework/log/file_logger_service.h"
#include "framework/log/logger_service.h"
#include "framework/net/http_service.h"
#include "framework/net/internet_connection_service.h"
#include "framework/overlays/reload_screen.h"
#include "framework/overlays/scene_transition_service.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/overlays/toaster_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/platform/device_service.h"
#include "framework/platform/feature_cache_service.h"
#include "framework/platform/localization_service.h"
#include "framework/platform/sound_service.h"
#include "framework/platform/vibrate_service.h"
#include "framework/popups/popup_controller.h"
#include "framework/popups/popup_service.h"
#include "framework/socket/socket_service.h"
#include "framework/stage/stage_service.h"
#include "framework/states/fsm.h"
#include "framework/ui/pointer_cursor.h"
#include "framework/video/video_play_service.h"

namespace vantrel {

namespace {

/// Brings the engine's frames to the services.
class MonoServiceInjector : public Component {
public:
    // Set by StartServices right after the component is added. Both update methods use it
    // unchecked.
    MonoService* mono = nullptr;
    void OnUpdate() override { mono->Update(); }
    void OnLateUpdate() override { mono->LateUpdate(); }

private:
    // No member is listed, so `mono` is not part of the description and has to be set in code.
    BOOST_DESCRIBE_CLASS(MonoServiceInjector, (Component), (), (), ())
};

/// The actions that buttons of any view may name.
enum class FoundationActions { None = 0, ClosePopup = 701, SetViewState = 702, NextViewState = 703 };
// Boost.Describe knows just the names listed here, so an action added to the enum must be added to
// this line as well.
BOOST_DESCRIBE_ENUM(FoundationActions, None, ClosePopup, SetViewState, NextViewState)

void BindActions(ActionService& actions, PopupService& popups) {
    // The lambda keeps a reference to the popup service, which therefore has to outlive the
    // binding. `done` travels on with the request to close.
    actions.BindAction(FoundationActions::ClosePopup, [&popups](Done done) {
        popups.CloseCurrent(PopupCloseCommand::Close, std::move(done));
    });
    // The template arguments say that this action takes a number, which becomes the state the view
    // goes to.
    actions.BindAction<FoundationActions, int>(FoundationActions::SetViewState,
                                               [](BaseView* view, int state, Done done) {
                                                   if (view) view->SetState(state, std::move(done));
                                               });
    actions.BindAction(FoundationActions::NextViewState, [](BaseView* view, Done done) {
        if (view) view->MoveToNextState(std::move(done));
    });
}

}  // namespace

Client::Client(Runtime& runtime, Options options)
    : _runtime(runtime),
      _options(std::move(options)),
      _appSeed(NewGuid()),
      _content(std::make_shared<AssetBundlesService>(runtime.assets, runtime.views, runtime.scene,
                                                     runtime.device, _options.contentStorage,
                                                     _options.takesOlderContent)),
      _configs(runtime.assets, runtime.preferences, _options.environment),
      _services(_configs) {
    // The flag is static and holds for all queues, so it is set here, before Start creates any
    // service.
    OperationsQueue::ForceEnableLogs = _configs.ClientConfig().ForceEnableOperationQueueLogs;
}

// Does nothing for a client that never started or has already quit, as QuitApplication checks
// both.
Client::~Client() { QuitApplication(); }

void Client::Start() {
    // A second client stays unstarted. Since `_baseInstance` is not this client, its
    // QuitApplication returns at once and leaves the running one alone.
    if (_baseInstance) return Debugger::LogError("Client singleton already exists - destroying duplicate!");
    _baseInstance = this;
    // Lasts until QuitApplication has disposed of all services, and so spans their whole life.
    _running.emplace(_services);
    Log("[Client] InitializeFoundationServices Start");
    // Injected ahead of the core services, but not in the list that InitializeCoreServices starts
    // by hand.
    _services.Inject<FileLoggerService>(std::make_shared<FileLoggerService>(_runtime.device, _runtime.clock));
    InitializeCoreServices();
    InitializeDebugServices();
    InitializeServices();
    StartServices();
    Log("[Client] Start InitializeGame");
    InitializeGame();
}

void Client::InitializeCoreServices() {
    Log("[Client] InitializeCoreServices, start injecting");
    auto& logger = _services.Inject<LoggerService>(std::make_shared<LoggerService>(_runtime.mainThread));
    auto& mono = _services.Inject<MonoService>(std::make_shared<MonoService>(_runtime.clock));
    auto& timers = _services.Inject<TimerService>(std::make_shared<TimerService>(_runtime.decoration));
    // `_appSeed` is drawn once in the constructor, so it stays the same for as long as this client
    // exists.
    auto& device = _services.Inject<DeviceService>(std::make_shared<DeviceService>(
        _runtime.device, _runtime.preferences, _runtime.clock, _appSeed, &_runtime.camera));
    auto& http = _services.Inject<HTTPService>(std::make_shared<HTTPService>(_runtime.http));
    auto& connection = _services.Inject<InternetConnectionService>(
        std::make_shared<InternetConnectionService>(_runtime.http, _options.probeAddress));
    auto& flags =
        _services.Inject<ABTestingService>(std::make_shared<ABTestingService>(_runtime.preferences));
    // Granted before the first Init below runs. DeviceService and HTTPService are core services
    // too, but are not granted this.
    _services.AllowEarlyResolve<LoggerService>();
    _services.AllowEarlyResolve<MonoService>();
    _services.AllowEarlyResolve<TimerService>();
    _services.AllowEarlyResolve<InternetConnectionService>();
    _services.AllowEarlyResolve<ABTestingService>();

    Log("[Client] InitializeCoreServices, start initializing");
    // The order of starting is not the order of injection: the flags are injected last and start
    // first. The list needs its type spelled out, since pointers to different classes would not
    // deduce to a common one.
    for (IService* service :
         std::initializer_list<IService*>{&flags, &logger, &mono, &timers, &device, &http, &connection}) {
        service->Init(_services, _configs);
    }
    // Comes after the loop, so the analytics provider finds all seven core services initialized.
    InitializeAnalyticsProvider();
}

void Client::InitializeServices() {
    Log("[Client] InitializeServices");
    Runtime& engine = _runtime;
    _services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
    _services.Inject<CommandFactory>(std::make_shared<CommandFactory>());
    _services.Inject<IOService>(std::make_shared<IOService>());
    // Registered first of all: others tell it who wants the back key while they start.
    _services.Inject<BackHandleService>(std::make_shared<BackHandleService>(engine.input));
    // The state machine knows nothing of the client; it gets this callback, which leads to
    // RestartApp.
    _services.Inject<ClientFSM>(std::make_shared<ClientFSM>()).Restart = [this](const std::string& reason) {
        RestartApp(reason);
    };
    // The same object the constructor made. The client keeps its own pointer to it, which the
    // listeners below and in StartServices use.
    _services.Inject<AssetBundlesService>(_content);
    auto& later = _services.Inject<BackgroundDownloadAssetBundlesService>(
        std::make_shared<BackgroundDownloadAssetBundlesService>());
    // The listener holds a plain reference to `later`, so StopListening has to run before the
    // services are disposed of.
    Listen(_content->OnServiceInitialized, [&later] { later.StartBackgroundDownload(); });
    _services.Inject<FeatureCacheService>(
        std::make_shared<FeatureCacheService>(engine.assets, engine.device, engine.preferences));
    _services.Inject<SocketService>(std::make_shared<SocketService>());
    _services.Inject<IConnectionService>(std::make_shared<ConnectionService>());
    _services.Inject<SoundService>(std::make_shared<SoundService>(engine.audio, engine.preferences));
    // Without a storage folder the path stays empty. Appending to it regardless would give
    // "/videos", a folder at the root of the file system.
    _services.Inject<VideoPlayService>(std::make_shared<VideoPlayService>(
        engine.views, engine.scene,
        _options.contentStorage.empty() ? "" : _options.contentStorage + "/videos"));
    _services.Inject<LoadingScreenService>(std::make_shared<LoadingScreenService>());
    _services.Inject<ReloadScreenService>(std::make_shared<ReloadScreenService>());
    _services.Inject<SceneTransitionService>(std::make_shared<SceneTransitionService>());
    _services.Inject<SystemAlertsService>(std::make_shared<SystemAlertsService>());
    _services.Inject<StageService>(std::make_shared<StageService>(engine.input));
    _services.Inject<PopupService>(std::make_shared<PopupService>());
    _services.Inject<ActionService>(std::make_shared<ActionService>());
    _services.Inject<ReloadService>(std::make_shared<ReloadService>(engine.input, engine.clock));
    _services.Inject<TooltipService>(std::make_shared<TooltipService>());
    _services.Inject<ToasterService>(std::make_shared<ToasterService>(engine.preferences));
    _services.Inject<ControllerFactory>(std::make_shared<ControllerFactory>(engine.scene));
    _services.Inject<DeepLinkService>(std::make_shared<DeepLinkService>(engine.device));
    _services.Inject<AppsFlyerService>(std::make_shared<AppsFlyerService>(
        std::make_shared<LocalAttribution>(engine.device, engine.preferences, engine.mainThread)));
    _services.Inject<LocalizationService>(std::make_shared<LocalizationService>(engine.preferences));
    _services.Inject<VibrateService>(std::make_shared<VibrateService>(engine.device, engine.preferences));
    // Registered under its interface, so it has to be resolved as IChatService and not as
    // ChatService.
    _services.Inject<IChatService>(std::make_shared<ChatService>());
    _services.Inject<FrameRateService>(
        std::make_shared<FrameRateService>([&engine](int rate) { engine.SetTargetFrameRate(rate); }));
    _services.Inject<PointerCursor>(std::make_shared<PointerCursor>(engine.input, engine.assets));
    // One call for all that was injected, so a new service belongs above this line.
    _services.InitializeServices();
}

/// Services for developers and testers, who also want to see what goes wrong while the others start. Their
/// settings switch them off in players' builds.
void Client::InitializeDebugServices() {
    // These are injected and not started by hand, unlike the core services. Start calls
    // InitializeServices right after this.
    Log("[Client] InitializeDebugServices");
    _services.Inject<BackOfficeUsersService>(std::make_shared<BackOfficeUsersService>(_runtime.preferences));
    _services.Inject<UDPLoggerService>(std::make_shared<UDPLoggerService>());
    _services.Inject<ErrorAlertService>(std::make_shared<ErrorAlertService>());
    _services.Inject<DebugPanelService>(
        std::make_shared<DebugPanelService>(_runtime.input, _runtime.camera, _runtime.preferences));
    _services.Inject<TextCollectService>(std::make_shared<TextCollectService>(_runtime.device.DataFolder()));
    _services.Inject<EmailService>(std::make_shared<EmailService>());
}

void Client::StartServices() {
    Log("[Client] StartServices");
    auto* mono = _services.Resolve<MonoService>();
    // QuitApplication finds this object by its name, so the two strings must stay the same.
    SceneObject& frames = _runtime.scene.Create("MonoServiceInjector");
    frames.KeepAcrossScenes();
    frames.Add<MonoServiceInjector>().mono = mono;
    Listen(mono->OnApplicationQuitEvent, [this] { QuitApplication(); });
    // A quit of the runtime takes a detour: it is reported to MonoService, whose
    // OnApplicationQuitEvent leads to QuitApplication above. Focus and pause are passed on in the
    // same way.
    Listen(_runtime.OnQuit, [mono] { mono->ApplicationQuit(); });
    Listen(_runtime.OnFocusChanged, [mono](bool hasFocus) { mono->FocusChanged(hasFocus); });
    Listen(_runtime.OnPauseChanged, [mono](bool isPaused) { mono->PauseChanged(isPaused); });

    auto* popups = _services.Resolve<PopupService>();
    // The background download has listened for OnServiceInitialized since InitializeServices, so
    // it is in place before the manifest is asked for.
    _services.Resolve<AssetBundlesService>()->InitializeManifest();
    // The first state only loads the game. From the second one on, the player can play.
    auto* states = _services.Resolve<ClientFSM>();
    // Runs at each change of state: number 1 does nothing, while 2, 3 and later ones each call
    // StartConfirming again.
    Listen(states->OnStateChange, [this, states](const FSMState&) {
        if (states->StateNumber() > 1) _content->StartConfirming();
    });
    popups->InitializeLoadingScreen();
    _services.Resolve<ToasterService>()->InitToasterCanvas();
    Listen(popups->OnPopupShown,
           [this, tooltips = _services.Resolve<TooltipService>()](const PopupControllerCore& popup) {
               _runtime.Wake();
               // The popup may have closed within the event, and have no view any more.
               if (const BasePopupView* view = popup.PopupView()) tooltips->HideBehind(view->Object());
           });
    // Nobody touches anything while the game loads, which is no rest, unless a popup waits for an answer.
    Listen(mono->OnUpdate, [this, states, popups](float) {
        // Decided anew in each update: state 1 without a popup wakes the runtime, state 1 with a
        // popup or state 2 does not.
        if (states->StateNumber() <= 1 && !popups->IsActiveAnyPopup()) _runtime.Wake();
    });
    BindActions(*_services.Resolve<ActionService>(), *popups);
    _services.Resolve<InternetConnectionService>()->InitializeConnectionCheck();
    // Comes last, when popups, actions and the connection check have been set up.
    _services.Resolve<DeepLinkService>()->Start();
}

void Client::QuitApplication() {
    // `_isQuitting` is never reset, so one client quits once, even if a listener of OnClientQuit
    // or the destructor asks again.
    if (_isQuitting || _baseInstance != this) return;
    _isQuitting = true;
    // Raised while all services still exist, and before the preferences are saved, so that what
    // listeners store there is saved too.
    OnClientQuit.Raise();
    _runtime.preferences.SaveNow();
    // The listeners hold plain pointers to services, so they have to go before those services do.
    StopListening();
    // Null when the quit comes before StartServices has created the object. The look-ups below are
    // checked in the same way.
    if (SceneObject* frames = _runtime.scene.Find("MonoServiceInjector")) frames->Destroy();
    // Everything on the screen goes first, since it uses the features and services.
    if (auto* fsm = _services.Resolve<ClientFSM>()) fsm->DisposeStates();
    if (auto* popups = _services.Resolve<PopupService>()) popups->Dispose();
    if (auto* controllers = _services.Resolve<ControllerFactory>()) controllers->DisposeControllers();
    // Features go ahead of the other services, and after the states, popups and controllers that
    // use them.
    _services.DisposeService<FeatureResolver>();
    _services.DisposeAllServices();
    _running.reset();
    // Cleared last, so that another client can start only when this one is wholly taken apart.
    // RestartApp counts on this when it calls `onRestart`.
    _baseInstance = nullptr;
}

void Client::RestartApp(const std::string& reason) {
    // Some alerts restart the game when they end. When the game quits, all alerts end, and none may restart
    // it.
    if (_isQuitting || std::exchange(_isRestarting, true)) return;
    Debugger::Log("[Client] Restarting client - reason: " + reason);
    // Analytics may be missing, and the restart goes on without it.
    if (auto* analytics = _services.Find<IAnalyticsService>()) {
        analytics->Emit(EventName::client_restart, EventCategory::completed, {{"reason", Value(reason)}});
    }
    auto* screens = _services.Resolve<ReloadScreenService>();
    const Ref<BaseView> cover = screens ? screens->Show() : nullptr;
    const auto restart = [self = Ref(this), cover] {
        // Time passes while the cover comes in, and the client may have quit or gone in the
        // meantime.
        if (!self || self->_isQuitting) return;
        self->QuitApplication();
        // The scene is cleared after the quit, which still looks for objects in it, and before
        // `onRestart`, which so begins with an empty one.
        self->_runtime.scene.Clear();
        // This client may be gone before the call returns.
        if (const auto onRestart = self->_options.onRestart) onRestart();
        // From here on `self` must not be touched. The cover is held by the lambda itself, and its
        // view is destroyed once it has moved out.
        if (cover) cover->Out([cover] { cover->DestroyView(); });
    };
    // Whoever asked for it may be about to go: the end comes from outside, in the next frame.
    const auto inNextFrame = [&frames = _runtime.mainThread, restart] { frames.Execute(restart); };
    // With a cover, the teardown waits until it has come in. Without one, it is queued at once and
    // still runs outside this call.
    cover ? cover->In(inNextFrame) : inNextFrame();
}

}  // namespace vantrel
