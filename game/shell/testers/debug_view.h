#pragma once

#include "engine/text/label.h"
#include "engine/ui/input_field.h"
#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/toggle_switch.h"

namespace vantrel {

/// A button for a line that a tester could type as well. One that ends with a blank is only begun, for its
/// argument to follow.
class TesterButton : public Component {
public:
    const std::string& Line() const { return _line; }

private:
    std::string _line;
    BOOST_DESCRIBE_CLASS(TesterButton, (Component), (), (), (_line))
};

/// How strongly the phone vibrates at each moment. It can be tried, and changed for this run.
class VibrationDebuggerView : public BaseView {
public:
    void OnStart() override;

private:
    void Choose(size_t target);

    Ref<ExtendedButton> _previousButton, _nextButton, _testButton;
    Ref<InputField> _inputField;  ///< milliseconds
    Ref<Label> _targetName, _currentValueText;
    size_t _target = 0;
    Subscriptions _subscriptions;

    BOOST_DESCRIBE_CLASS(VibrationDebuggerView, (BaseView), (), (),
                         (_previousButton, _nextButton, _testButton, _inputField, _targetName,
                          _currentValueText))
};

/// The testers' panel: it slides in from the side, with a line for commands and buttons for the usual ones.
class DebugView : public BaseView {
public:
    void OnStart() override;
    /// Runs a command, and answers below the line.
    void OnSubmitCommand(std::string line);
    void DisplayTextCommand(const std::string& message, bool isGood = true);
    void ShowVibrationDebugger();
    /// Lets coins fly that nobody gets.
    void DisplayCurrencyAnimation();

private:
    void ShowHide();
    void ShowCommandLine(bool isShown);

    Ref<SceneObject> _panel;
    Ref<ExtendedButton> _arrowBtn, _commandLineBtn;
    Ref<Label> _arrowTxt;
    Ref<ToggleSwitch> _displaySkipBtn;  ///< whether a level and a garden can be finished with a button
    Ref<SceneObject> _commandLineView;
    Ref<InputField> _inputField;
    Ref<SceneObject> _commandContainer;
    Ref<Label> _commandPrefab;  ///< copied for each answer
    Ref<VibrationDebuggerView> _vibrationDebugger;
    bool _isHidden = true;
    Subscriptions _subscriptions;

    BOOST_DESCRIBE_CLASS(DebugView, (BaseView), (), (),
                         (_panel, _arrowBtn, _commandLineBtn, _arrowTxt, _displaySkipBtn, _commandLineView,
                          _inputField, _commandContainer, _commandPrefab, _vibrationDebugger))
};

}  // namespace vantrel
