#include "game/ground/wing.h"

#include "engine/device/notification.h"
#include "engine/runtime/runtime.h"
#include "framework/client/parts.h"
#include "game/ground/notifications/local_notifications_service.h"

namespace vantrel {

void OpenNotifications(Parts& parts) {
    parts.AddService<LocalNotificationsService>(9, [](Runtime& runtime, const ServiceResolver&) {
        return std::make_shared<LocalNotificationsService>(
            runtime.preferences, [shown = std::make_shared<std::vector<std::unique_ptr<Notification>>>()](
                                     const std::string& title, const std::string& text) {
                shown->push_back(std::make_unique<Notification>(title, text));
            });
    });
}

}  // namespace vantrel
