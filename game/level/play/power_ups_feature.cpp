#include "game/level/play/power_ups_feature.h"

#include <algorithm>

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

struct PowerUpFacts {
    ItemType kind;
    SinglePowerUpConfiguration PowerUpConfigurations::*configuration;
    std::vector<Currency> Items::*list;
    int unlockLevel;
    const char *title, *text, *icon;
};

const PowerUpFacts Facts[] = {
    {ItemType::UndoPowerUp, &PowerUpConfigurations::undo, &Items::_undoPowerUps, 3, "Undo",
     "Takes your last tile back to its place.", "icon_undo"},
    {ItemType::ThreeOutPowerUp, &PowerUpConfigurations::threeOut, &Items::_threeOutPowerUps, 5, "Three out",
     "Takes three tiles out of the rack.", "icon_three_out"},
    {ItemType::ShufflePowerUp, &PowerUpConfigurations::shuffle, &Items::_shufflePowerUps, 7, "Shuffle",
     "Lays all tiles of the board anew.", "icon_shuffle"},
    {ItemType::JokerPowerUp, &PowerUpConfigurations::joker, &Items::_jokerPowerUps, 33, "Joker",
     "Goes with any two tiles.", "icon_joker"}};

const PowerUpFacts& FactsOf(ItemType kind) {
    const auto found = std::find_if(std::begin(Facts), std::end(Facts),
                                    [&](const PowerUpFacts& facts) { return facts.kind == kind; });
    return found == std::end(Facts) ? Facts[0] : *found;
}

}  // namespace

bool PowerUpsFeature::IsPowerUpUnlocked(ItemType kind) const {
    const auto& unlocked = GetFeature<UserStateFeature>()->UserStateData()->ftueData.unlockedPowerUps;
    return std::find(unlocked.begin(), unlocked.end(), kind) != unlocked.end();
}

void PowerUpsFeature::SetPowerUpUnlocked(ItemType kind) {
    if (IsPowerUpUnlocked(kind)) return;
    auto* user = GetFeature<UserStateFeature>();
    user->UserStateData()->ftueData.unlockedPowerUps.push_back(kind);
    user->SaveUserData();
}

void PowerUpsFeature::ShowUnlockPowerUpPopup(ItemType kind, std::function<void()> onClose) {
    auto& popup =
        GetService<PopupService>()->ShowNew<UnlockPowerUpPopupController>(PopupDisplayMode::Regular, kind);
    popup.Closed = std::move(onClose);
}

const SinglePowerUpConfiguration& PowerUpsFeature::ConfigurationOf(const PowerUpConfigurations& powerUps,
                                                                   ItemType kind) {
    return powerUps.*FactsOf(kind).configuration;
}

int PowerUpsFeature::UsualUnlockLevel(ItemType kind) { return FactsOf(kind).unlockLevel; }

Items PowerUpsFeature::OneOf(ItemType kind) {
    Items one;
    (one.*FactsOf(kind).list) = {{1}};
    return one;
}

void UnlockPowerUpPopupController::OnViewLoaded() {
    const PowerUpFacts& facts = FactsOf(_kind);
    View()->_title->SetText(Localized(facts.title));
    View()->_message->SetText(Localized(facts.text));
    View()->_icon->SetSprite(View()->Engine().assets->FindSprite(facts.icon));
    Listen(View()->_closeButton, [this] { View()->Close(); });
}

}  // namespace vantrel
