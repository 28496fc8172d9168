#include "game/people/support/rate_us_feature.h"

#include <limits>

#include "framework/core/config_resolver.h"
#include "framework/platform/device_service.h"
#include "framework/popups/popup_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/states/state_ids.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/support/contact_us_feature.h"
#include "game/people/support/rate_us_popup.h"
#include "game/people/support/support_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

// Special values of the level at which the player is asked next.
constexpr int NotPlanned = 0, NeverAgain = -1;

}  // namespace

RateUsConfig RateUsFeature::Config() const {
    RateUsConfig config = Configs()->GetConfigOrUsual<RateUsConfig>();
    if (const auto* trigger = GetFeature<GameContentFeature>()->TryGetUiTrigger(UiTriggerType::rateUs)) {
        config.ShowAtLevel = trigger->level;
        config.EveryNLevels = trigger->levelInterval;
    }
    return config;
}

void RateUsFeature::CheckAndShowPopupIfReady() {
    UserStateData& user = *GetFeature<UserStateFeature>()->UserStateData();
    int& next = user.Part<SupportRecord>().nextRateUsShowAtLevel;
    if (next == NeverAgain || _shown) return;
    if (next == NotPlanned) next = Config().ShowAtLevel;
    if (user.currentLevel >= next) ShowPopup();
}

void RateUsFeature::SetSeen() {
    _shown = true;
    auto* user = GetFeature<UserStateFeature>();
    user->Part<SupportRecord>().nextRateUsShowAtLevel += Config().EveryNLevels;
    user->SaveUserData();
}

void RateUsFeature::ShowPopup() {
    GetService<PopupService>()->ShowNew<RateUsPopupController>(
        PopupDisplayMode::Regular, {.AllowedStates = {StateId::Lobby}, .AllowedClosingByHotkey = false});
}

bool RateUsFeature::OnStarsGiven(int stars) {
    auto* user = GetFeature<UserStateFeature>();
    user->Part<SupportRecord>().nextRateUsShowAtLevel = NeverAgain;
    user->SaveUserData();
    TrackEvent(BIAnalyticsEvent::rate_us, {{"rating", stars}});
    if (stars >= Config().MinStarsForRating) {
        GetService<DeviceService>()->OpenRateUsDialog();
        return true;
    }
    // Before all other popups that wait. A touch beside it does not throw away what was typed.
    GetService<PopupService>()->ShowNew<RateUsFeedbackPopupController>(
        PopupDisplayMode::Regular,
        {.CloseOnBlockerClick = false, .Priority = std::numeric_limits<int16_t>::max()});
    return false;
}

void RateUsFeature::SubmitFeedback(const std::string& feedback, Done onComplete) {
    GetFeature<ContactUsFeature>()->Submit({.FullName = GetFeature<EditProfileFeature>()->GetUserName(),
                                            .Email = GetFeature<EditProfileFeature>()->GetUserEmail(),
                                            .Reason = "Rate Us Feedback",
                                            .Body = feedback},
                                           std::move(onComplete));
}

}  // namespace vantrel
