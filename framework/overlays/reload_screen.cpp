#include "framework/overlays/reload_screen.h"

#include "framework/controllers/controller_factory.h"
#include "framework/ui/base_view.h"

namespace vantrel {

void ReloadScreenService::Show() {
    auto* factory = IsInitialized() ? GetService<ControllerFactory>() : nullptr;
    if (factory) factory->CreateView<BaseView>(Config().reloadScreen);
}

}  // namespace vantrel
