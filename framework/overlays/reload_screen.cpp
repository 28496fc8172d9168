/*
 * Makes the configured view and lets it outlive scene changes; gives null when the service isn't
 * initialized, or the factory or view is missing.
 */
#include "framework/overlays/reload_screen.h"

#include "framework/controllers/controller_factory.h"
#include "framework/ui/base_view.h"

namespace vantrel {

BaseView* ReloadScreenService::Show() {
    auto* factory = IsInitialized() ? GetService<ControllerFactory>() : nullptr;
    BaseView* view = factory ? factory->CreateView<BaseView>(Config().reloadScreen) : nullptr;
    if (view) view->Object().KeepAcrossScenes();
    return view;
}

}  // namespace vantrel
