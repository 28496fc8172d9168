#include "framework/client/parts.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/realtime/fb_notification_popup.h"
#include "game/player/realtime/pushed_messages_feature.h"
#include "game/player/wing.h"

namespace vantrel {

void OpenRealtime(Parts& parts) {
    parts.AddService<AblyService>(5);
    parts.AddFeature<PushedMessagesFeature>();
    parts.AddComponents<FBNotificationPopupView>();
}

}  // namespace vantrel
