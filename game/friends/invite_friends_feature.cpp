#include "game/friends/invite_friends_feature.h"

#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "game/analytics/bi_analytics_events.h"
#include "game/login/login_service.h"

namespace vantrel {

void InviteFriendsFeature::Invite() {
    const auto* config = Configs()->GetConfig<InviteFriendsFeatureConfig>();
    const std::string link = (config ? *config : InviteFriendsFeatureConfig())._inviteLink +
                             GetService<LoginService>()->LoginData().userId;
    GetService<ControllerFactory>()->GetScene().Engine().device->SetClipboard(
        "Hey! Unlock amazing rewards in Vantrel's Tiles of Fortune! \n"
        "Join me and let's play together. Download Vantrel now: \n" +
        link + " \nDon't miss out!");
    if (auto* analytics = Services()->Find<IBIAnalyticsService>()) {
        analytics->Emit(BIAnalyticsEvent::tiles_of_fortune_invite, EventCategory::completed,
                        {{"share_result", "Unknown"}, {"share_target", "clipboard"}});
    }
    OnInvited.Raise();
}

}  // namespace vantrel
