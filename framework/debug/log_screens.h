#pragma once

#include "engine/text/label.h"
#include "engine/ui/input_field.h"
#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/toggle_switch.h"

namespace vantrel {

// Screens of the developers' panel.

/// To whom the log is sent, and whether it is.
class UDPLoggerView : public BaseView {
public:
    Ref<ExtendedButton> StartButton, StopButton;
    Ref<Label> ConnectionActive, IPAddress, Port;
    Ref<InputField> IpAddressInput, PortInput;

    BaseController* CreateController(BaseController& parent) override;
    void UpdateSettings(const std::string& ip, int port, bool isActive);

private:
    BOOST_DESCRIBE_CLASS(UDPLoggerView, (BaseView),
                         (StartButton, StopButton, ConnectionActive, IPAddress, Port, IpAddressInput,
                          PortInput),
                         (), ())
};

/// A switch for each developer and tester.
class BackOfficeUsersView : public BaseView {
public:
    Ref<ToggleSwitch> _template;
    Ref<SceneObject> _container;

    BaseController* CreateController(BaseController& parent) override;

private:
    BOOST_DESCRIBE_CLASS(BackOfficeUsersView, (BaseView), (_template, _container), (), ())
};

/// Writes all texts that have been seen into files.
class TextCollectView : public BaseView {
public:
    Ref<ExtendedButton> _saveButton;
    Ref<Label> _answer;

    BaseController* CreateController(BaseController& parent) override;

private:
    BOOST_DESCRIBE_CLASS(TextCollectView, (BaseView), (_saveButton, _answer), (), ())
};

}  // namespace vantrel
