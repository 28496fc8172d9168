#include "game/pastimes/taps/tap_into_it_popup.h"

#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/offered_button.h"
#include "game/goods/rewards/reward_text.h"
#include "game/level/play/gameplay_feature.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"

namespace vantrel {

namespace {

class TapIntoItChallengeLobbyViewController : public IconOf<TapIntoItChallengeFeature> {
    void OnSignShown() override {
        GetFeature<LobbyHintsFeature>()->ExplainOnce(
            &FTUEData::tapIntoItChallenge, "Every match in a level brings you a crown. Spend them here.",
            View()->Object(), TooltipAnchor::Right);
    }
};

}  // namespace

BaseController* TapIntoItChallengeLobbyView::CreateController(BaseController& parent) {
    return &parent.CreateOver<TapIntoItChallengeLobbyViewController>(*this);
}

BaseController* CrownsCounterView::CreateController(BaseController& parent) {
    return &parent.CreateOver<CrownsCounterController>(*this);
}

void PlayTapIntoItChallengePopupController::OnViewLoaded() {
    auto* challenge = GetFeature<TapIntoItChallengeFeature>();
    const auto show = [this, challenge] {
        View()->_tapsAmount->SetText(FormatCurrencyDefault(challenge->Crowns()));
        SetOffered(*View()->_playButton, challenge->Crowns() > 0);
    };
    Keep(GetService<InventoryService>()->Subscribe(ItemType::Crown, [show](BaseItemFeature&) { show(); }));
    Listen(View()->_playButton, [this, challenge] {
        Closed = [challenge] { challenge->GoToGameplay(); };
        View()->Close();
    });
    Listen(View()->_getCrownsButton, [challenge] { challenge->GetCrowns(); });
    show();
}

void CrownsCounterController::OnViewLoaded() {
    const auto* challenge = GetFeature<TapIntoItChallengeFeature>();
    const auto show = [this, challenge] {
        View()->_amount->SetText(FormatCurrencyDefault(challenge->Crowns()));
    };
    View()->Object().SetActive(GetFeature<GameplayFeature>()->CurrentGameType() ==
                               GameType::TapIntoItChallenge);
    Keep(GetService<InventoryService>()->Subscribe(ItemType::Crown, [show](BaseItemFeature&) { show(); }));
    show();
}

}  // namespace vantrel
