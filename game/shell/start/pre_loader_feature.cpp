#include "game/shell/start/pre_loader_feature.h"

#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/client/client.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/enum_names.h"
#include "game/ground/debug/debug_features.h"
#include "game/player/login/login_service.h"

namespace vantrel {

void PreLoaderFeature::Initialize() {
    const auto* config = Configs()->GetConfig<PreLoaderFeatureConfig>();
    auto* factory = GetService<ControllerFactory>();
    if (!config || !factory) return;
    _noInternetMessage = config->_noInternetMessage;
    _preLoaderView = factory->CreateView<PreLoaderView>(config->_defaultAssetName);
    if (!_preLoaderView) return;
    if (!config->_quotes.empty())
        _preLoaderView->DisplayQuote(_preLoaderView->Engine().decoration->OneOf(config->_quotes));
    _preLoaderView->_debugPanel->SetActive(Configs()->IsDebug());
    if (Configs()->IsDebug()) ShowDebugPanel();
    Listen(GetService<LoginService>()->OnLoginComplete, [this](const Result& result) {
        if (result.Failed()) ShowNoInternetMessage();
    });
}

/// The environment's name, a button for each other one, and the button that starts.
void PreLoaderFeature::ShowDebugPanel() {
    PreLoaderView& view = *_preLoaderView;
    view._environmentText->SetText(EnvironmentName(Configs()->Environment()));
    ShowDebugSwitches();
    Listen(view._loginButton, [this] {
        _preLoaderView->_debugPanel->SetActive(false);
        OnLoginClick.Raise();
    });
    for (const Environment environment :
         {Environment::development, Environment::qa, Environment::staging, Environment::production}) {
        auto& button =
            *view._loginButton->Object().Copy(view._envButtonsContainer.Get()).Get<ExtendedButton>();
        button.Object().SetName(EnvironmentName(environment));
        button.Object().Find("label")->Get<ExtendedText>()->Translate(EnvironmentName(environment));
        button.SetInteractable(environment != Configs()->Environment());
        Listen(&button, [&button, environment] {
            ChooseEnvironment(environment, *button.Engine().preferences);
            Client::RestartApplication("On environment change");
        });
    }
}

void PreLoaderFeature::ShowDebugSwitches() {
    PreLoaderView& view = *_preLoaderView;
    auto* skips = GetFeature<DebugSkipAnimationFeature>();
    skips->LoadData();
    const std::pair<ToggleSwitch*, DebugSkip> switches[] = {
        {view._skipPopups.Get(), DebugSkip::LobbyPopups},
        {view._skipAnimations.Get(), DebugSkip::GameplayAnimations},
        {view._skipAds.Get(), DebugSkip::Ads}};
    for (const auto& [toggle, what] : switches) {
        toggle->SetIsOn(skips->Skips(what));
        Listen(toggle->OnValueChanged, [skips, what](bool isOn) { skips->SetSkip(what, isOn); });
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

void PreLoaderFeature::ShowNoInternetMessage() {
    if (_preLoaderView) _preLoaderView->DisplayQuote(_noInternetMessage);
}

void PreLoaderFeature::Dispose() {
    BaseFeature::Dispose();
    if (_preLoaderView) _preLoaderView->DestroyView();
}

}  // namespace vantrel
