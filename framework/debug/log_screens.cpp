/*
 * Joins three developer screens to their services. Each view makes its controller in
 * CreateController; once the view is loaded, the controller listens to buttons, fields or switches
 * and passes the input on. The state lives in the services: the UDP screen is redrawn from the
 * service's events and not from the clicks themselves.
 */
#include "framework/debug/log_screens.h"

#include <charconv>

#include "engine/base/contains.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/debug/back_office_users_service.h"
#include "framework/debug/text_collect_service.h"
#include "framework/debug/udp_logger_service.h"

namespace vantrel {

namespace {

class UDPLoggerController : public BaseViewController<UDPLoggerView> {
protected:
    void OnViewLoaded() override {
        auto* service = GetService<UDPLoggerService>();
        UDPLoggerView& view = *View();
        // Reads all three values anew, so that one handler can serve both events, whichever of
        // them has changed.
        const auto update = [this, service] {
            View()->UpdateSettings(service->IPAddress(), service->Port(), service->IsActive());
        };
        Listen(service->OnConnectionStatusUpdated, update);
        Listen(service->OnSettingsUpdated, update);
        Listen(view.StartButton, [service] { service->StartConnection(); });
        Listen(view.StopButton, [service] { service->CloseConnection(); });
        Listen(view.IpAddressInput->OnEndEdit, [service](const std::string& address) {
            if (!address.empty()) service->SetSettings(address, service->Port());
        });
        Listen(view.PortInput->OnEndEdit, [service](const std::string& text) {
            int port = 0;
            // The whole text must be a number: "9000" is taken, while "90a", an empty text or a
            // number too large for an int leaves the old port.
            const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), port);
            if (error == std::errc() && rest == text.data() + text.size())
                service->SetSettings(service->IPAddress(), port);
        });
        // The events tell only of later changes, so the first state has to be drawn here.
        update();
    }
};

class DebugUsersViewController : public BaseViewController<BackOfficeUsersView> {
protected:
    void OnViewLoaded() override {
        auto* service = GetService<BackOfficeUsersService>();
        const std::vector<int> selected = service->GetSelectedUsersIds();
        // The template serves only as the source of the copies and stays hidden itself; each copy
        // is switched on again below.
        View()->_template->Object().SetActive(false);
        service->Fetch([&](const ResultOf<std::vector<BackOfficeUser>>& users) {
            for (const BackOfficeUser& user : users.Data) {
                auto& toggle =
                    *View()->_template->Object().Copy(View()->_container.Get()).Get<ToggleSwitch>();
                toggle.Object().SetActive(true);
                toggle.SetToggleText(user.Name);
                // The switch is set before anyone listens to it, so showing a user who is already
                // selected does not select him a second time.
                toggle.SetIsOn(Contains(selected, user.Id));
                // The id is copied because user is a reference into the fetched list, and a click
                // can come long after the loop.
                Listen(toggle.OnValueChanged, [service, id = user.Id](bool isOn) {
                    isOn ? service->SelectUser(id) : service->UnSelectUser(id);
                });
            }
        });
    }
};

class TextCollectController : public BaseViewController<TextCollectView> {
protected:
    void OnViewLoaded() override {
        Listen(View()->_saveButton,
               [this] { View()->_answer->SetText(GetService<TextCollectService>()->SaveTexts()); });
    }
};

}  // namespace

BaseController* UDPLoggerView::CreateController(BaseController& parent) {
    return &parent.CreateOver<UDPLoggerController>(*this);
}

void UDPLoggerView::UpdateSettings(const std::string& ip, int port, bool isActive) {
    ConnectionActive->SetText(std::string("Active: ") + (isActive ? "True" : "False"));
    IPAddress->SetText("IP: " + ip);
    Port->SetText("Port: " + std::to_string(port));
    // Just one of the two buttons is shown, the one that can change the present state.
    StartButton->Object().SetActive(!isActive);
    StopButton->Object().SetActive(isActive);
}

BaseController* BackOfficeUsersView::CreateController(BaseController& parent) {
    return &parent.CreateOver<DebugUsersViewController>(*this);
}

BaseController* TextCollectView::CreateController(BaseController& parent) {
    return &parent.CreateOver<TextCollectController>(*this);
}

}  // namespace vantrel
