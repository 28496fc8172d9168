/*
 * Appends the overlay component classes to the caller's list and leaves what is already there in
 * place. The tests pass this function to their fixture, whose view files name components such as
 * `TooltipView`.
 */
#include "framework/overlays/components.h"

#include "framework/controllers/loading_screen.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/overlays/toaster_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/overlays/ui_blocker.h"

namespace vantrel {

void AddOverlayComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<BaseToasterView>(), &ClassOf<LoadingScreenView>(),
                                   &ClassOf<LoadingScreenTransition>(), &ClassOf<SystemAlertView>(),
                                   &ClassOf<TooltipView>(), &ClassOf<UiBlockerView>()});
}

}  // namespace vantrel
