#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/ui/slider.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/core/base_service.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class Camera;
class Input;
class Preferences;

/// Recognises a circle that is drawn with one finger: a long stroke without a sharp turn, back near its
/// start.
class CircleDetector {
public:
    int numOfCircleToShow = 1;  ///< so many in one stroke

    /// Takes the finger's place in pixels, once a frame while it is down. True when a circle is complete.
    bool IsGestureDone(Vec2 point, Vec2i screen);
    /// Forgets the stroke: the finger has left, or a second one has come.
    void Clear();

private:
    std::vector<Vec2> _gestureDetector;
    int _gestureCount = 0;
};

struct DebugPanelConfig : BaseServiceConfig {};
BOOST_DESCRIBE_STRUCT(DebugPanelConfig, (BaseServiceConfig), ())

struct DebugScreenItem {
    std::string _screenName, _debugScreenPrefab;  ///< the tab's label, and the view file
};
BOOST_DESCRIBE_STRUCT(DebugScreenItem, (), (_screenName, _debugScreenPrefab))

struct DebugPanelUIConfig : BaseCommonServiceConfig {
    std::string DebugPanelPrefab;  ///< the view file; without one a circle shows nothing
    std::vector<DebugScreenItem> _debugScreens;
};
BOOST_DESCRIBE_STRUCT(DebugPanelUIConfig, (BaseCommonServiceConfig), (DebugPanelPrefab, _debugScreens))

class DebugPanelView : public BaseView {
public:
    Ref<SceneObject> _container;  ///< of the tabs' buttons
    Ref<ExtendedButton> _buttonTemplate, _closeButton;
    Ref<SceneObject> _screenContainer;
    Color _selectedTextColor, _normalTextColor;

private:
    BOOST_DESCRIBE_CLASS(DebugPanelView, (BaseView),
                         (_container, _buttonTemplate, _closeButton, _screenContainer, _selectedTextColor,
                          _normalTextColor),
                         (), ())
};

/// Opens a panel with the developers' own screens, a tab for each, when somebody draws a circle.
class DebugPanelService : public ConfiguredService<DebugPanelConfig> {
public:
    DebugPanelService(Input& input, const Camera& camera, Preferences& preferences)
        : _input(input), _camera(camera), _preferences(preferences) {}

    void ShowDebugScreen();
    void CloseDebugScreen();
    bool IsOpen() const { return _debugPanelController && !_debugPanelController->IsDisposed(); }
    void Dispose() override;

protected:
    void Initialize() override;

private:
    Input& _input;
    const Camera& _camera;
    Preferences& _preferences;
    CircleDetector _circleDetector;
    std::shared_ptr<BaseController> _debugPanelController;
};

/// A slider with its value beside it, for such screens.
class DebugSlider : public BaseView {
public:
    void Init(std::function<void(float)> onSliderUpdateValue);
    /// Sets the value without calling the listeners.
    void SetStartingValue(float value);

private:
    float Rounded(float value) const;
    void Show(float value);

    Ref<Slider> _slider;
    Ref<Label> _valueText;
    std::string _prefix, _suffix;
    bool _useNormalizedValue = true;  ///< the share of the slider's maximum is told, not the value
    bool _updateOnStart = true;
    float _roundValue = 0;  ///< 0 rounds nothing
    std::function<void(float)> _onSliderUpdateValue;
    Subscription _changes;

    BOOST_DESCRIBE_CLASS(DebugSlider, (BaseView), (), (),
                         (_slider, _valueText, _prefix, _suffix, _useNormalizedValue, _updateOnStart,
                          _roundValue))
};

}  // namespace vantrel
