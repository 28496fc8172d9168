#include "game/player/wing.h"

#include "framework/client/parts.h"
#include "game/player/realtime/ably_service.h"

namespace vantrel {

void OpenRealtime(Parts& parts) { parts.AddService<AblyService>(5); }

}  // namespace vantrel
