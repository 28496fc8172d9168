#include "game/player/wing.h"

#include "engine/runtime/runtime.h"
#include "framework/client/parts.h"
#include "framework/social/social_page.h"
#include "game/player/login/login_service.h"
#include "game/player/login/server_service.h"

namespace vantrel {

void OpenLogin(Parts& parts) {
    parts.AddService<LoginService>(3, [](Runtime& runtime, const ServiceResolver& services) {
        return std::make_shared<LoginService>(runtime.device, runtime.preferences, runtime.credentials,
                                              services.Find<ServerService>()->Server);
    });
    parts.AddComponents<SocialPageView>();
}

}  // namespace vantrel
