#include "game/cookie/fortune_cookie_feature.h"

#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/clock/date_time_utils.h"
#include "game/content/game_content_feature.h"
#include "game/cookie/fortune_cookie_popup.h"
#include "game/inventory/inventory_service.h"
#include "game/states/state_ids.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

const FortuneCookieGameContentV2* FortuneCookieFeature::Rules() const {
    const auto& rules = GetFeature<GameContentFeature>()->Content().fortuneCookiesV2.data;
    return rules ? &*rules : nullptr;
}

bool FortuneCookieFeature::IsEnabled() const {
    const auto* content = GetFeature<GameContentFeature>();
    return content->IsOpen(content->Content().fortuneCookiesV2);
}

int FortuneCookieFeature::CookiesPerRound() const {
    const auto* config = Configs()->GetConfig<FortuneCookieConfig>();
    return config ? config->CookiesPerRound : FortuneCookieConfig().CookiesPerRound;
}

int64_t FortuneCookieFeature::GetNextFreeTimeLeft() const {
    return DateTimeUtils::SecondsLeft(
        GetFeature<UserStateFeature>()->UserStateData()->fortuneCookieData.nextFreeTime);
}

bool FortuneCookieFeature::TryPlay() {
    if (GetNextFreeTimeLeft() > 0 && !TryContinue(Rules()->playPrice)) return false;
    // Each game moves the free one, counted from the beginning of the day.
    const auto today = std::chrono::floor<std::chrono::days>(DateTimeUtils::GetUtcNow());
    auto* user = GetFeature<UserStateFeature>();
    user->UserStateData()->fortuneCookieData.nextFreeTime =
        ToUnixMs(today + std::chrono::hours(Rules()->freeCookieCooldownHours));
    user->SaveUserData();
    onStateUpdated.Raise();
    return true;
}

bool FortuneCookieFeature::TryContinue(int price) {
    Items coins;
    coins._coins = {{price}};
    auto* inventory = GetService<InventoryService>();
    if (!inventory->CanWithdraw(coins)) return false;
    inventory->Withdraw(coins);
    return true;
}

void FortuneCookieFeature::ShowFortuneCookiePopup() {
    auto options = std::make_shared<PopupOptions>();
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    options->AllowOnState(StateId::Lobby);
    GetService<PopupService>()->Show(GetService<ControllerFactory>()->Create<FortuneCookiePopupController>(),
                                     PopupDisplayMode::Regular, {}, options);
}

}  // namespace vantrel
