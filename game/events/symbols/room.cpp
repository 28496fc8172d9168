#include "game/events/wing.h"

#include "framework/client/parts.h"
#include "game/events/base/event_lobby_button.h"
#include "game/events/symbols/yin_yang_feature.h"
#include "game/events/symbols/yin_yang_popup.h"
#include "game/events/symbols/yin_yang_progress_bar.h"

namespace vantrel {

/// The way to the symbols.
class YinYangLobbyButtonView : public EventLobbyButtonView {
public:
    BaseController* CreateController(BaseController& parent) override {
        return &parent.CreateOver<LobbyButtonOf<YinYangFeature>>(*this);
    }

    BOOST_DESCRIBE_CLASS(YinYangLobbyButtonView, (EventLobbyButtonView), (), (), ())
};

void OpenSymbols(Parts& parts) {
    parts.AddFeature<YinYangFeature>(36);
    parts.AddComponents<YinYangLobbyButtonView, YinYangPopupView, YinYangProgressBarView>();
}

}  // namespace vantrel
