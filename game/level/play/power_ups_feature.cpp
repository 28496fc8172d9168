#include "game/level/play/power_ups_feature.h"

#include <algorithm>

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/play/ftue_records.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

struct Explanation {
    ItemType kind;
    const char *title, *text;
};

constexpr Explanation Explanations[] = {
    {ItemType::UndoPowerUp, "Undo", "Takes your last tile back to its place."},
    {ItemType::ThreeOutPowerUp, "Three out", "Takes three tiles out of the rack."},
    {ItemType::ShufflePowerUp, "Shuffle", "Lays all tiles of the board anew."},
    {ItemType::JokerPowerUp, "Joker", "Goes with any two tiles."}};

}  // namespace

bool PowerUpsFeature::IsPowerUpUnlocked(ItemType kind) const {
    const auto& unlocked = GetFeature<UserStateFeature>()->Part<FTUERecord>().ftueData.unlockedPowerUps;
    return std::find(unlocked.begin(), unlocked.end(), kind) != unlocked.end();
}

void PowerUpsFeature::SetPowerUpUnlocked(ItemType kind) {
    if (IsPowerUpUnlocked(kind)) return;
    auto* user = GetFeature<UserStateFeature>();
    user->Part<FTUERecord>().ftueData.unlockedPowerUps.push_back(kind);
    user->SaveUserData();
}

void PowerUpsFeature::ShowUnlockPowerUpPopup(ItemType kind, std::function<void()> onClose) {
    auto& popup =
        GetService<PopupService>()->ShowNew<UnlockPowerUpPopupController>(PopupDisplayMode::Regular, kind);
    popup.Closed = std::move(onClose);
}

void UnlockPowerUpPopupController::OnViewLoaded() {
    const auto explanation = std::ranges::find(Explanations, _kind, &Explanation::kind);
    View()->_title->SetText(Localized(explanation->title));
    View()->_message->SetText(Localized(explanation->text));
    View()->_icon->SetSprite(View()->Engine().assets->FindSprite(KindOf(_kind).icon));
}

}  // namespace vantrel
