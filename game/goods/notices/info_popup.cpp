#include "game/goods/notices/info_popup.h"

namespace vantrel {

void EventInfoPopupController::OnViewLoaded() {
    _subscriptions.push_back(View()->closeBtn->AddListener([this] { View()->Close(); }));
}

}  // namespace vantrel
