#include "game/events/base/components.h"

#include "game/events/base/event_notices.h"
#include "game/events/base/event_track_item.h"

namespace vantrel {

void AddEventsComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<EventAnnouncePopupView>(), &ClassOf<EventEndedPopupView>(),
                                   &ClassOf<EventTrackItemView>()});
}

}  // namespace vantrel
