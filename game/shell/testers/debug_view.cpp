#include "game/shell/testers/debug_view.h"

#include <charconv>

#include "engine/animation/tweens.h"
#include "engine/input/input.h"
#include "engine/scene/engine.h"
#include "engine/storage/preferences.h"
#include "framework/core/debugger.h"
#include "framework/core/running_services.h"
#include "framework/platform/vibration_service.h"
#include "framework/platform/vibration_target_names.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/ground/items/item_kinds.h"
#include "game/shell/testers/tester_commands_feature.h"

namespace vantrel {

namespace {

constexpr std::string_view DisplaySkipButtonKey = "display_skip_button";

std::optional<int64_t> Milliseconds(const std::string& text) {
    int64_t number = 0;
    const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || rest != text.data() + text.size()) return std::nullopt;
    return number;
}

}  // namespace

void VibrationDebuggerView::OnStart() {
    auto* service = RunningServices::Find<VibrationService>();
    if (!service) return;
    const size_t count = VibrationTargetNames().size();
    _subscriptions.push_back(_nextButton->AddListener([this, count] { Choose((_target + 1) % count); }));
    _subscriptions.push_back(
        _previousButton->AddListener([this, count] { Choose((_target + count - 1) % count); }));
    _subscriptions.push_back(_testButton->AddListener([this, service] {
        if (const auto time = Milliseconds(_inputField->Text())) service->Vibrate(*time);
    }));
    _subscriptions.push_back(_inputField->OnSubmit.Add([this, service](const std::string& text) {
        const auto time = Milliseconds(text);
        if (time) service->OverrideVibrationStrength(static_cast<VibrationTarget>(_target), *time);
        Choose(_target);
    }));
    Choose(0);
}

void VibrationDebuggerView::Choose(size_t target) {
    _target = target;
    _targetName->SetText(std::string(VibrationTargetNames()[target]));
    const auto* service = RunningServices::Find<VibrationService>();
    _currentValueText->SetText(
        std::to_string(service->GetVibrationStrength(static_cast<VibrationTarget>(target))) + " ms");
}

void DebugView::OnStart() {
    const auto onClick = [this](ExtendedButton& button, std::function<void()> action) {
        _subscriptions.push_back(button.AddListener(std::move(action)));
    };
    onClick(*_arrowBtn, [this] { ShowHide(); });
    onClick(*_commandLineBtn, [this] { ShowCommandLine(!_commandLineView->IsActiveSelf()); });
    Preferences& preferences = *Engine().preferences;
    _displaySkipBtn->SetIsOn(preferences.GetInt(DisplaySkipButtonKey, 1) == 1);
    _subscriptions.push_back(_displaySkipBtn->OnValueChanged.Add(
        [&preferences](bool isOn) { preferences.SetInt(DisplaySkipButtonKey, isOn); }));
    _subscriptions.push_back(
        _inputField->OnSubmit.Add([this](const std::string& line) { OnSubmitCommand(line); }));
    for (TesterButton* button : Object().GetAllBelow<TesterButton>()) {
        onClick(*button->Object().Get<ExtendedButton>(), [this, line = button->Line()] {
            if (!line.ends_with(' ')) return OnSubmitCommand(line);
            ShowCommandLine(true);
            _inputField->SetText(line);
            _inputField->Focus();
        });
    }
}

void DebugView::ShowHide() {
    constexpr float seconds = 1;
    Tweens& tweens = *Engine().tweens;
    const RectTransform& panel = *_panel->Rect();
    const float away = panel.Size().x / 2 * (_isHidden ? 1 : -1);
    tweens.KillTarget(*_panel);
    tweens.MoveAnchored(*_panel, {away, panel.AnchoredPosition().y}, seconds)
        ->OnComplete([this, hides = !_isHidden] { _isHidden = hides; });
    _arrowTxt->SetText(_isHidden ? "<" : ">");
    ShowCommandLine(_isHidden);
    Engine().input->Debounce(GetScene());  // other buttons move below it, or the game comes to light
}

void DebugView::ShowCommandLine(bool isShown) {
    _vibrationDebugger->Object().SetActive(false);  // until it is asked for again
    _commandLineView->SetActive(isShown);
}

/// By value, since the line may be the field's own text.
void DebugView::OnSubmitCommand(std::string line) {
    if (line.empty()) return;
    _inputField->SetText("");
    const auto* features = RunningServices::Find<FeatureResolver>();
    const auto* commands = features ? features->Resolve<TesterCommandsFeature>() : nullptr;
    if (!commands) return;
    const std::string error = commands->Run(line);
    DisplayTextCommand(error.empty() ? line : error, error.empty());
}

void DebugView::DisplayTextCommand(const std::string& message, bool isGood) {
    constexpr Color green{0, 0.6f, 0, 1}, red{0.8f, 0, 0, 1};
    auto& text = *_commandPrefab->Object().Copy(_commandContainer.Get()).Get<Label>();
    text.Object().SetActive(true);
    text.SetText(message);
    text.SetColor(isGood ? green : red);
}

void DebugView::ShowVibrationDebugger() {
    ShowCommandLine(true);
    _vibrationDebugger->Object().SetActive(true);
}

void DebugView::DisplayCurrencyAnimation() {
    ShowCommandLine(false);
    CollectReward(Some(ItemType::Coins, 10), *_panel, {}, [] { Debugger::Log("currency anim finished!"); });
}

}  // namespace vantrel
