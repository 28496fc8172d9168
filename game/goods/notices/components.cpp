#include "game/goods/notices/components.h"

#include "game/goods/notices/info_popup.h"
#include "game/goods/notices/notice_popup.h"

namespace vantrel {

void AddNoticesComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<EventInfoPopupView>(), &ClassOf<NoticePopupView>()});
}

}  // namespace vantrel
