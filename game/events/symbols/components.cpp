#include "game/events/symbols/components.h"

#include "game/events/symbols/yin_yang_popup.h"
#include "game/events/symbols/yin_yang_progress_bar.h"

namespace vantrel {

BaseController* YinYangLobbyButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LobbyButtonOf<YinYangFeature>>(*this);
}

void AddSymbolsComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<YinYangLobbyButtonView>(), &ClassOf<YinYangPopupView>(),
                                   &ClassOf<YinYangProgressBarView>()});
}

}  // namespace vantrel
