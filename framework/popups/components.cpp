#include "framework/popups/components.h"

#include "framework/controllers/loading_screen.h"
#include "framework/popups/action_button.h"
#include "framework/popups/popup_controller.h"
#include "framework/popups/system_alerts_service.h"
#include "framework/popups/ui_blocker.h"

namespace vantrel {

void AddPopupComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<ActionButton>(), &ClassOf<BasePopupView>(), &ClassOf<LoadingScreenView>(),
                    &ClassOf<SystemAlertView>(), &ClassOf<UiBlockerView>()});
}

}  // namespace vantrel
