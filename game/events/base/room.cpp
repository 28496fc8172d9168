#include "game/events/wing.h"

#include "framework/client/parts.h"
#include "game/events/base/event_notices.h"
#include "game/events/base/event_track_item.h"

namespace vantrel {

void OpenEventBase(Parts& parts) {
    parts.AddComponents<EventAnnouncePopupView, EventEndedPopupView, ProgressBarItemView>();
}

}  // namespace vantrel
