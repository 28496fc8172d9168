#include "game/player/realtime/fb_notification_popup.h"

namespace vantrel {

void FBNotificationPopupController::OnViewLoaded() {
    View()->titleTxt->SetText(_title);
    View()->descTxt->SetText(_description);
}

}  // namespace vantrel
