#include "game/people/profile/user_profile_popup.h"

#include <chrono>
#include <cmath>
#include <cstdio>

#include "framework/overlays/tooltip_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/player/login/login_service.h"

namespace vantrel {

std::string GetPlaySinceDate(double signupTimestamp) {
    using namespace std::chrono;
    const sys_time<milliseconds> time{milliseconds(std::llround(signupTimestamp))};
    const year_month_day date(floor<days>(time));
    char text[24];
    std::snprintf(text, sizeof text, "%02u/%04d", static_cast<unsigned>(date.month()),
                  static_cast<int>(date.year()));
    return text;
}

void UserProfilePopupController::OnViewLoaded() {
    auto* profile = GetFeature<EditProfileFeature>();
    UserProfilePopupView& view = *View();
    view._nameTxt->SetText(profile->GetUserName());
    view._levelTxt->Translate(
        "Level {0}", std::vector<std::string>{std::to_string(GetFeature<GameplayFeature>()->CurrentLevel())});
    const double since = GetService<LoginService>()->LoginData().signupTimestamp;
    view._playSinceTxt->Translate("Playing since {0}", std::vector<std::string>{GetPlaySinceDate(since)});
    view._playSinceTxt->Object().SetActive(since > 0);
    Listen(profile->OnUserNameChanged, [this](const std::string& name) { View()->_nameTxt->SetText(name); });
    Listen(view._tooltipBtn, [this] {
        GetService<TooltipService>()->ShowTooltip(
            {.Message = Localized("Other gardeners see your name and picture in the ranks."),
             .ItemToAttach = View()->_tooltipBtn->Object(),
             .CloseFlag = TooltipCloseFlag::ClickOrDelay,
             .CloseDelay = 3});
    });
    for (const auto& button : {view.editProfileBtn, view.profileBtn})
        Listen(button, [profile] { profile->ShowEditProfilePopup(); });
}

}  // namespace vantrel
