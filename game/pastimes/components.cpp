#include "game/pastimes/components.h"

#include "game/pastimes/notice_popup.h"

namespace vantrel {

void AddPastimesComponents(std::vector<const ComponentClass*>& classes) {
    classes.push_back(&ClassOf<NoticePopupView>());
}

}  // namespace vantrel
