#include "game/ground/wing.h"

#include "engine/runtime/runtime.h"
#include "framework/client/parts.h"
#include "game/ground/notifications/local_notifications_service.h"

namespace vantrel {

void OpenNotifications(Parts& parts) {
    parts.AddService<LocalNotificationsService>(9, [](Runtime& runtime, const ServiceResolver&) {
        return std::make_shared<LocalNotificationsService>(
            runtime.preferences,
            [device = &runtime.device](const std::string& title, const std::string& text) {
                device->Notify(title, text);
            });
    });
}

}  // namespace vantrel
