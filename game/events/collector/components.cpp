#include "game/events/collector/components.h"

#include "game/events/collector/the_collector_feature.h"
#include "game/events/collector/the_collector_popup.h"

namespace vantrel {

BaseController* TheCollectorIconView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LobbyButtonOf<TheCollectorFeature>>(*this);
}

void AddCollectorComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<TheCollectorIconView>(), &ClassOf<TheCollectorPopup>()});
}

}  // namespace vantrel
