#include "framework/debug/components.h"

#include "framework/debug/debug_panel_service.h"
#include "framework/debug/error_alert_service.h"
#include "framework/debug/frame_rate_service.h"
#include "framework/debug/log_screens.h"

namespace vantrel {

void AddDebugComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<BackOfficeUsersView>(), &ClassOf<DebugPanelView>(), &ClassOf<DebugSlider>(),
                    &ClassOf<ErrorAlertPopup>(), &ClassOf<FPSCounterView>(), &ClassOf<TextCollectView>(),
                    &ClassOf<UDPLoggerView>()});
}

}  // namespace vantrel
