#include "game/pastimes/daily/daily_challenge_lobby_view.h"

#include "game/lobby/onboarding/lobby_hints_feature.h"
#include "game/pastimes/daily/daily_challenge_feature.h"

namespace vantrel {

namespace {

class DailyChallengeLobbyViewController : public IconOf<DailyChallengeFeature> {
    void OnSignShown() override {
        auto* daily = GetFeature<DailyChallengeFeature>();
        daily->FindTodaysLevel(WhileAlive([this](bool isThere) {
            if (!isThere) View()->Object().SetActive(false);
        }));
        if (daily->AvailableFreeTries(daily->GetUtcToday()) == 0) return;
        GetFeature<LobbyHintsFeature>()->ExplainOnce(
            &FTUEData::dailyChallenge,
            "Each day brings a level of its own. The first try on that day is free.", View()->Object(),
            TooltipAnchor::Bottom);  // beside it lies the water quest
    }
};

}  // namespace

BaseController* DailyChallengeLobbyView::CreateController(BaseController& parent) {
    return &parent.CreateOver<DailyChallengeLobbyViewController>(*this);
}

}  // namespace vantrel
