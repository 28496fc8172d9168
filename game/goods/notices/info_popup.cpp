#include "game/goods/notices/info_popup.h"

namespace vantrel {

void EventInfoPopupController::OnViewLoaded() {
    Listen(View()->closeBtn, [this] { View()->Close(); });
}

}  // namespace vantrel
