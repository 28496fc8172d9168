#include "game/events/components.h"

#include "game/events/event_notices.h"

namespace vantrel {

void AddEventsComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<EventAnnouncePopupView>(), &ClassOf<EventEndedPopupView>(),
                                   &ClassOf<EventInfoPopupView>()});
}

}  // namespace vantrel
