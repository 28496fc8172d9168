#include "engine/device/notification.h"
#include "engine/runtime/runtime.h"
#include "framework/client/parts.h"
#include "game/ground/notifications/local_notifications_service.h"
#include "game/ground/wing.h"

namespace vantrel {

void OpenNotifications(Parts& parts) {
    parts.AddService<LocalNotificationsService>(9, [](Runtime& runtime, const ServiceResolver&) {
        LocalNotificationsService::Desktop desktop;
        desktop.show = [](const std::string& title, const std::string& text) {
            return std::make_unique<Notification>(title, text);
        };
        desktop.open = [&runtime](const std::string& link) {
            runtime.device.SetLaunchUrl(link);
            runtime.BringToFront();
        };
        desktop.launchUrl = [&runtime] { return runtime.device.LaunchUrl(); };
        return std::make_shared<LocalNotificationsService>(runtime.preferences, std::move(desktop));
    });
}

}  // namespace vantrel
