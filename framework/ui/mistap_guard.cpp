#include "framework/ui/mistap_guard.h"

#include "engine/base/clock.h"
#include "engine/scene/scene.h"

namespace vantrel {

void MistapGuard::OnUpdate() { _shownFor = IsShown() ? _shownFor + Engine().clock->Delta() : 0; }

}  // namespace vantrel
