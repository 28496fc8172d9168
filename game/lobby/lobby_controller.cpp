#include "game/lobby/lobby_controller.h"

#include "framework/platform/sound_service.h"
#include "framework/ui/timer_formatter.h"
#include "game/inventory/inventory_service.h"
#include "game/inventory/life_item_feature.h"
#include "game/play/gameplay_feature.h"

namespace vantrel {

void LobbyController::OnViewLoaded() {
    View()->Object().SetActive(false);
    auto* inventory = GetService<InventoryService>();
    for (CurrencyChipView* chip : {View()->_coins.Get(), View()->_clovers.Get()}) {
        _subscriptions.push_back(inventory->Subscribe(chip->_kind, [chip](ItemFeature& item) { chip->Show(item.GetAmount()); }));
    }
    auto* lives = GetFeature<LifeItemFeature>();
    _subscriptions.push_back(lives->OnItemUpdate.Add([this](ItemFeature&) { ShowLives(); }));
    _subscriptions.push_back(View()->_playButton->AddListener([this] { GetFeature<GameplayFeature>()->GoToGameplay(); }));
}

void LobbyController::Open() {
    LobbyView& view = *View();
    auto* inventory = GetService<InventoryService>();
    view._coins->Show(inventory->GetAmount(ItemType::Coins));
    view._clovers->Show(inventory->GetAmount(ItemType::Clovers));
    ShowLives();
    view._playText->Translate("Level {0}", std::vector<std::string>{std::to_string(GetFeature<GameplayFeature>()->CurrentLevel())});
    view.Object().SetActive(true);
    In();
    if (auto* sound = GetService<SoundService>()) sound->LoadAndPlayMusic("music_lobby");
}

void LobbyController::Close() {
    if (View()) View()->Object().SetActive(false);
}

void LobbyController::ShowLives() {
    const auto* lives = GetFeature<LifeItemFeature>();
    View()->_lives->_amountText->SetText(lives->IsFull() ? "Full" : std::to_string(lives->GetAmount()));
}

}  // namespace vantrel
