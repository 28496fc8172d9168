#include "game/lobby/screen/top_panel.h"

#include "framework/popups/popup_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/lobby/garden/clover_info_popup.h"

namespace vantrel {

BaseController* TopPanelView::CreateController(BaseController& parent) {
    return &parent.CreateOver<TopPanelController>(*this);
}

void TopPanelView::SetBarOutValue(float value) {
    RectTransform& rect = *Object().Rect();
    constexpr float WayOut = 1.6f;  // in its heights: past the notch of a phone, too
    rect.SetAnchoredPosition({0, rect.Size().y * (value * WayOut + rect.Pivot().y - 1)});
}

void TopPanelController::OnViewLoaded() {
    Listen(View()->_cloversButton, [this] {
        GetService<PopupService>()->ShowNew<CloverInfoPopupController>(PopupDisplayMode::Regular);
    });
    auto* lives = GetFeature<LifeItemFeature>();
    Listen(View()->_livesButton, [this, lives] {
        if (lives->GetAmount() == 0) GetFeature<GameOverFeature>()->ShowOutOfLivesPopup({});
    });
    Listen(lives->OnItemUpdate, [this](ItemFeature&) { ShowLives(); });
    Listen(lives->OnStartRecurrenceTimer, [this](int) { ShowLives(); });
    Listen(lives->OnInfiniteTimeExpireUpdated, [this] { ShowLives(); });
    ShowLives();
}

void TopPanelController::ShowLives() {
    const auto* lives = GetFeature<LifeItemFeature>();
    const bool isInfinite = lives->IsInfiniteLives();
    const int64_t secondsLeft = isInfinite ? lives->InfiniteLivesSecondsLeft() : lives->RemainingTime();
    TopPanelView& view = *View();
    view._lives->_amountText->Object().SetActive(!isInfinite);
    view._infiniteSign->SetActive(isInfinite);
    view._livesTimer->Object().SetActive(secondsLeft > 0);
    view._fullText->SetActive(secondsLeft <= 0);
    if (secondsLeft > 0) view._livesTimer->SetTime(secondsLeft, WhileAlive([this] { ShowLives(); }));
}

}  // namespace vantrel
