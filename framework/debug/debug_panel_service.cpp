#include "framework/debug/debug_panel_service.h"

#include <charconv>
#include <cmath>

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

namespace {

class DebugPanelController : public BaseViewController<DebugPanelView> {
public:
    DebugPanelController(DebugPanelService& service, const DebugPanelUIConfig& config,
                         Preferences& preferences)
        : _service(service), _config(config), _preferences(preferences) {}

protected:
    void OnViewLoaded() override {
        DebugPanelView& view = *View();
        view._buttonTemplate->Object().SetActive(false);
        for (const DebugScreenItem& item : _config._debugScreens) {
            const int index = static_cast<int>(_buttons.size());
            auto& button = *view._buttonTemplate->Object().Copy(view._container.Get()).Get<ExtendedButton>();
            button.Object().SetActive(true);
            button.Object().SetName(item._screenName);
            button.SetButtonText(item._screenName);
            Listen(&button, [this, index] { OnItemSelected(index); });
            _buttons.push_back(button);
            Colour(index, view._normalTextColor);

            auto* screen =
                Factory()->CreateView<BaseView>(item._debugScreenPrefab, view._screenContainer.Get());
            if (screen) screen->CreateController(*this);
            if (screen) screen->Object().SetActive(false);
            _screens.push_back(screen ? &screen->Object() : nullptr);
        }
        Listen(view._closeButton, [this, &view] {
            view.Engine().input->Debounce(view.GetScene());  // the game goes on below it
            _service.CloseDebugScreen();
        });
        OnItemSelected(_preferences.GetInt(LastTabKey, -1));
    }

private:
    static constexpr std::string_view LastTabKey = "LastDebugTabIndex";

    /// Nothing for a tab that there is not.
    void OnItemSelected(int index) {
        if (index < 0 || index >= static_cast<int>(_buttons.size())) return;
        for (size_t i = 0; i < _screens.size(); ++i) {
            const bool isChosen = static_cast<int>(i) == index;
            if (_screens[i]) _screens[i]->SetActive(isChosen);
            _buttons[i]->SetInteractable(!isChosen);
            Colour(static_cast<int>(i), isChosen ? View()->_selectedTextColor : View()->_normalTextColor);
        }
        _preferences.SetInt(LastTabKey, index);
    }
    void Colour(int index, Color color) {
        if (auto* label = _buttons[static_cast<size_t>(index)]->Object().GetBelow<Label>())
            label->SetColor(color);
    }

    DebugPanelService& _service;
    const DebugPanelUIConfig& _config;
    Preferences& _preferences;
    std::vector<Ref<ExtendedButton>> _buttons;
    std::vector<Ref<SceneObject>> _screens;
};

}  // namespace

void CircleDetector::Clear() {
    _gestureDetector.clear();
    _gestureCount = 0;
}

bool CircleDetector::IsGestureDone(Vec2 point, Vec2i screen) {
    constexpr float LeastStep = 10;
    constexpr size_t LeastPoints = 10;
    std::vector<Vec2>& points = _gestureDetector;
    if (points.empty() || (point - points.back()).Length() > LeastStep) points.push_back(point);
    if (points.size() < LeastPoints) return false;

    Vec2 sum, before;
    float length = 0;
    for (size_t i = 0; i + 2 < points.size(); ++i) {
        const Vec2 segment = points[i + 1] - points[i];
        sum = sum + segment;
        length += segment.Length();
        if (before.x * segment.x + before.y * segment.y < 0) {  // a sharp turn
            Clear();
            return false;
        }
        before = segment;
    }
    const int around = screen.x + screen.y;
    if (length <= static_cast<float>(around / 4) || sum.Length() >= static_cast<float>(around / 8))
        return false;
    points.clear();
    return ++_gestureCount >= numOfCircleToShow;
}

void DebugPanelService::Initialize() {
    Listen(GetService<MonoService>()->OnUpdate, [this](float) {
        // A second finger ends the stroke of the first.
        if (!_input.IsPointerDown() || _input.HasAnyInputBegan()) return _circleDetector.Clear();
        if (IsOpen()) return;
        if (_circleDetector.IsGestureDone(_camera.ToPixel(_input.PointerPosition()), _camera.PixelSize()))
            ShowDebugScreen();
    });
}

void DebugPanelService::ShowDebugScreen() {
    const auto* config = Configs() ? Configs()->GetConfig<DebugPanelUIConfig>() : nullptr;
    if (!IsInitialized() || IsOpen() || !config || config->DebugPanelPrefab.empty()) return;
    auto* factory = GetService<ControllerFactory>();
    auto* view = factory->CreateView<DebugPanelView>(config->DebugPanelPrefab);
    if (!view) return;
    const auto controller = factory->Create<DebugPanelController>(*this, *config, _preferences);
    _debugPanelController = controller;
    controller->Initialize(*view, true);
}

void DebugPanelService::CloseDebugScreen() {
    if (IsOpen()) std::exchange(_debugPanelController, nullptr)->Dispose();
}

void DebugPanelService::Dispose() {
    CloseDebugScreen();
    ConfiguredService::Dispose();
}

void DebugSlider::Init(std::function<void(float)> onSliderUpdateValue) {
    _onSliderUpdateValue = std::move(onSliderUpdateValue);
    const auto changed = [this](float value) {
        Show(value);
        if (_onSliderUpdateValue)
            _onSliderUpdateValue(_useNormalizedValue ? value / _slider->Maximum() : Rounded(value));
    };
    _changes = _slider->OnValueChanged.Add(changed);
    if (_updateOnStart) changed(_slider->Value());
}

void DebugSlider::SetStartingValue(float value) {
    const auto callback = std::exchange(_onSliderUpdateValue, nullptr);
    _slider->SetValue(value);
    _onSliderUpdateValue = callback;
    Show(value);
}

float DebugSlider::Rounded(float value) const {
    return _roundValue > 0 ? std::nearbyint(value / _roundValue) * _roundValue : value;
}

void DebugSlider::Show(float value) {
    char text[64];
    const auto end = std::to_chars(text, text + sizeof text, Rounded(value), std::chars_format::fixed).ptr;
    _valueText->SetText(_prefix + std::string(text, end) + _suffix);
}

}  // namespace vantrel
