/*
 * Appends the view classes for announcing, ending, explaining and tracking events to the caller's
 * list, keeping what it already holds.
 */
#include "game/events/components.h"

#include "game/events/event_notices.h"
#include "game/events/event_track_item.h"

namespace vantrel {

void AddEventsComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<EventAnnouncePopupView>(), &ClassOf<EventEndedPopupView>(),
                                   &ClassOf<EventInfoPopupView>(), &ClassOf<EventTrackItemView>()});
}

}  // namespace vantrel
