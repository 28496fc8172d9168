#include "framework/popups/components.h"

#include "framework/popups/action_button.h"
#include "framework/popups/popup_controller.h"

namespace vantrel {

void AddPopupComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<ActionButton>(), &ClassOf<BasePopupView>()});
}

}  // namespace vantrel
