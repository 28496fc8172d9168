#include "game/shell/start/pre_loader_feature.h"

#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/client/client.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/log/logger_service.h"
#include "framework/net/connection_service_interface.h"
#include "framework/platform/localization_service.h"
#include "game/ground/debug/debug_features.h"
#include "game/player/login/login_service.h"

namespace vantrel {

void PreLoaderFeature::Initialize() {
    _config = Configs()->GetConfig<PreLoaderFeatureConfig>();
    auto* factory = GetService<ControllerFactory>();
    if (!_config || !factory) return;
    _preLoaderView = factory->CreateView<PreLoaderView>(_config->_defaultAssetName);
    if (!_preLoaderView) return;
    ShowServer();
    // The quote comes with the player's language. Only a game without languages shows it as it is written.
    auto* texts = GetService<LocalizationService>();
    if (!texts->IsWorking()) ShowQuote();
    Listen(texts->OnChangedLanguage, [this] { ShowQuote(); });
    Listen(GetService<LoginService>()->OnLoginComplete, [this](const Result& result) {
        if (result.Failed()) ShowNoInternetMessage();
    });
    DressForEvent();
}

void PreLoaderFeature::ShowQuote() {
    if (!_preLoaderView) return;
    if (_hasFailed) return _preLoaderView->DisplayQuote(_config->_noInternetMessage);
    _preLoaderView->_loadingText->SetActive(true);
    if (!_config->_quotes.empty())
        _preLoaderView->DisplayQuote(_preLoaderView->Engine().decoration->GetRandom(_config->_quotes));
}

/// The content may have a look for an event that is on.
void PreLoaderFeature::DressForEvent() {
    const std::string& name = _config->_preLoaderEventsAssetName;
    if (name.empty()) return;
    const auto refuse = [name](const Result& result) {
        Debugger::LogError("Failed to load asset: " + name, result.ToString());
    };
    auto* assets = GetService<AssetBundlesService>();
    const auto change = [this, refuse](const ResultOf<SceneObject*>& view) {
        auto* skin = view.Success() && view.Data ? view.Data->Get<PreLoaderView>() : nullptr;
        if (skin) return ChangeTo(*skin);
        refuse(view);
        if (view.Success() && view.Data) view.Data->Destroy();
    };
    assets->LoadRecord<PreLoaderEventsConfig>(
        "config", name, "", [this, assets, refuse, change](const ResultOf<PreLoaderEventsConfig>& events) {
            if (events.Failed()) return refuse(events);
            for (const PreLoaderEventData& event : events.Data._preloaderEventsDatas) {
                if (!event.Enabled || event.PreLoaderView.empty()) continue;
                if (_preLoaderView) assets->LoadView(event.PreLoaderView, "", nullptr, change);
                return;
            }
        });
}

void PreLoaderFeature::ChangeTo(PreLoaderView& skin) {
    if (!_preLoaderView) return skin.DestroyView();  // the player is in the game by now
    skin.ContinueFrom(*_preLoaderView);
    std::exchange(_preLoaderView, Ref(skin))->DestroyView();
    ShowQuote();
    ShowServer();
}

/// Developers see which server the game talks to, and choose another one. A players' build only names it when
/// it writes logs, which it shouldn't.
void PreLoaderFeature::ShowServer() {
    PreLoaderView& view = *_preLoaderView;
    const auto* logger = Configs()->GetConfig<LoggerConfig>();
    const bool isLogged = logger && logger->EnablesLogs;
    const bool isDebug = Configs()->IsDebug();
    const std::string name = EnvironmentName(Configs()->Environment());
    view._debugPanel->SetActive(isDebug || isLogged);
    view._environmentText->SetText(isLogged ? name + " logs enabled" : name);
    if (isDebug) return ShowDebugPanel();
    view._environmentText->SetColor({1, 0, 0, 1});
    view._developersTools->SetActive(false);
}

/// A button for each environment, and the button that starts.
void PreLoaderFeature::ShowDebugPanel() {
    PreLoaderView& view = *_preLoaderView;
    ShowDebugSwitches();
    Listen(view._loginButton, [this] {
        _preLoaderView->_developersTools->SetActive(false);
        OnLoginClick.Raise();
    });
    for (const Environment environment :
         {Environment::development, Environment::qa, Environment::staging, Environment::production}) {
        auto& button =
            *view._loginButton->Object().Copy(view._envButtonsContainer.Get()).Get<ExtendedButton>();
        button.Object().SetName(EnvironmentName(environment));
        const bool isCurrent = environment == Configs()->Environment();
        auto& name = *button.Object().Find("label")->Get<ExtendedText>();
        name.Translate({});  // it is called the same in all languages
        name.SetText(EnvironmentName(environment));
        name.SetColor(isCurrent ? view._selectedEnvColor : view._normalEnvColor);
        button.SetInteractable(!isCurrent);
        Listen(&button, [&button, environment] {
            SetEnvironment(environment, *button.Engine().preferences);
            Client::RestartApplication("On environment change");
        });
    }
}

void PreLoaderFeature::ShowDebugSwitches() {
    PreLoaderView& view = *_preLoaderView;
    auto* skips = GetFeature<DebugSkipAnimationFeature>();
    skips->LoadData();
    const std::pair<ToggleSwitch*, DebugSkip> switches[] = {
        {view._skipLobbyPopupsToggle.Get(), DebugSkip::SkipLobbyPopups},
        {view._skipGameplayAnimationsToggle.Get(), DebugSkip::SkipGameplayAnimations},
        {view._skipAdToggle.Get(), DebugSkip::SkipAd}};
    for (const auto& [toggle, what] : switches) {
        toggle->SetIsOn(skips->Skips(what));
        Listen(toggle->OnValueChanged, [skips, what = what](bool isOn) { skips->SetSkip(what, isOn); });
    }
    Listen(view._activateFeatures->OnValueChanged,
           [feature = GetFeature<DebugActivateFeature>()](bool isOn) { feature->SetFeaturesActive(isOn); });
}

void PreLoaderFeature::TrackOperationQueueProgress(const OperationsQueue::Ptr& queue, int weight) {
    const int steps = queue->GetTotalOperationsCount();
    if (!_preLoaderView || steps == 0) return;
    const auto stepWeight = static_cast<float>((weight + steps - 1) / steps);
    Listen(queue->OnOperationCompleteEvent, [this, stepWeight](const Result&) {
        if (_preLoaderView) _preLoaderView->DisplayRelativeLoadingProgress(stepWeight);
    });
}

void PreLoaderFeature::Leave(std::function<void()> onGone) {
    if (_preLoaderView) return std::exchange(_preLoaderView, nullptr)->Leave(std::move(onGone));
    if (onGone) onGone();
}

/// The message comes only where that is what is wrong. An alert says anything else.
void PreLoaderFeature::ShowNoInternetMessage() {
    if (_preLoaderView) _preLoaderView->_loadingText->SetActive(false);
    GetService<IConnectionService>()->CheckConnection(
        [this](const ResultOf<ConnectionStatus>& status) {
            if (status.Data == ConnectionStatus::Connected) return;
            _hasFailed = true;
            ShowQuote();
        },
        false);
}

void PreLoaderFeature::Dispose() {
    BaseFeature::Dispose();
    if (_preLoaderView) _preLoaderView->DestroyView();
}

}  // namespace vantrel
