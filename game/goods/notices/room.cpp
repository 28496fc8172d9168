#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/notices/info_popup.h"
#include "game/goods/notices/notice_popup.h"

namespace vantrel {

void OpenNotices(Parts& parts) { parts.AddComponents<EventInfoPopupView, NoticePopupView>(); }

}  // namespace vantrel
