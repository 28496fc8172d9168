#include "game/people/support/like_us_feature.h"

#include "engine/device/device.h"
#include "framework/core/config_resolver.h"
#include "framework/platform/device_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/notices/notice_popup.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/people/support/support_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/server_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void LikeUsFeature::SetLiked(bool isLiked) {
    auto* user = GetFeature<UserStateFeature>();
    user->Part<SupportRecord>().likeUsData.liked = isLiked;
    user->SaveUserData();
}

void LikeUsFeature::CheckAndShowPopup() {
    const auto* config = Configs()->GetConfig<LikeUsFeatureConfig>();
    if (!config || GetFeature<UserStateFeature>()->Part<SupportRecord>().likeUsData.liked ||
        !GetFeature<GameContentFeature>()->CheckUiTrigger(UiTriggerType::likeUsOnFacebook, false))
        return;
    const Items& reward = config->LikeClickReward;
    ShowNotice(*Services(), {.view = {"LikeOnFacebookPopup", "LikeUsPopup"},
                             .reward = reward,
                             .pay =
                                 [this, reward] {
                                     GetFeature<UserStateFeature>()->SaveTogether([&] {
                                         SetLiked(true);
                                         GetService<InventoryService>()->Deposit(reward);
                                     });
                                     TrackFlow(BIAnalyticsEvent::like_us_btn_pressed, CurrencyFlowType::In,
                                               reward);
                                 },
                             .onAccepted =
                                 [this, page = config->PageUrl] {
                                     const std::string url = GetService<ServerService>()->PageAt(page);
                                     GetService<DeviceService>()->GetDevice().OpenUrl(url);
                                 }});
}

std::vector<TesterCommand> LikeUsFeature::Commands() {
    return {{"reset_likeus", "the player has never been on our page",
             [this](const std::string&) { SetLiked(false); }}};
}

}  // namespace vantrel
