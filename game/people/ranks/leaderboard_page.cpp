#include "game/people/ranks/leaderboard_page.h"

#include "engine/scene/scene.h"
#include "framework/ui/localized_text.h"
#include "game/people/ranks/leaderboard_feature.h"
#include "game/people/ranks/leaderboard_reward_popup.h"

namespace vantrel {

BaseController* MainLeaderboardView::CreateController(BaseController& parent) {
    return &parent.CreateOver<MainLeaderboardController>(*this);
}

void MainLeaderboardController::OnViewLoaded() {
    View()->_row->Object().SetActive(false);
    Listen(GetFeature<LeaderboardFeature>()->OnLeaderboardUpdated, [this] { ShowBoard(); });
    ShowBoard();
}

/// Whoever comes to look sees the others' latest.
void MainLeaderboardController::OnScreenPositionChange(float position) {
    const bool isCurrent = position > 0.99f;
    if (isCurrent && !_isCurrent) GetFeature<LeaderboardFeature>()->Fetch();
    _isCurrent = isCurrent;
}

void MainLeaderboardController::ShowBoard() {
    constexpr float pitch = 134;
    const auto* feature = GetFeature<LeaderboardFeature>();
    const LeaderboardResponse* weekly = feature->Board();
    const size_t count = weekly && feature->IsActive() ? weekly->leaderboard.size() : 0;
    MainLeaderboardView& view = *View();
    SceneObject& content = *view._scrollRect->Content();
    while (_rows.size() < count)
        _rows.push_back(*view._row->Object().Copy(&content).Get<LeaderboardScoreView>());
    for (size_t i = 0; i < _rows.size(); ++i) {
        LeaderboardScoreView& row = *_rows[i];
        row.Object().SetActive(i < count);
        if (i >= count) continue;
        const PlayerScore& score = weekly->leaderboard[i];
        row.Show(i + 1, score, std::to_string(score.score));
        row.Object().Rect()->SetAnchoredPosition({0, -pitch * static_cast<float>(i)});
    }
    content.Rect()->SetSizeDelta({content.Rect()->SizeDelta().x, pitch * static_cast<float>(count)});
    view._message->SetActive(count == 0);
    view._endsIn->Object().SetActive(count > 0 && feature->SecondsLeft() > 0);
    if (count > 0 && feature->SecondsLeft() > 0) {
        view._endsIn->SetTime(feature->SecondsLeft(),
                              WhileAlive([this] { GetFeature<LeaderboardFeature>()->Fetch(); }));
    }
}

}  // namespace vantrel
