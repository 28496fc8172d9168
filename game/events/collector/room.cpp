#include "game/events/wing.h"

#include "framework/client/parts.h"
#include "game/events/base/event_lobby_button.h"
#include "game/events/collector/the_collector_feature.h"
#include "game/events/collector/the_collector_popup.h"

namespace vantrel {

/// The way to the collector, with the tile that is wanted.
class TheCollectorIconView : public EventLobbyButtonView {
public:
    BaseController* CreateController(BaseController& parent) override {
        return &parent.CreateOver<LobbyButtonOf<TheCollectorFeature>>(*this);
    }

    BOOST_DESCRIBE_CLASS(TheCollectorIconView, (EventLobbyButtonView), (), (), ())
};

void OpenCollector(Parts& parts) {
    parts.AddFeature<TheCollectorFeature>(46);
    parts.AddComponents<TheCollectorIconView, TheCollectorPopup>();
}

}  // namespace vantrel
