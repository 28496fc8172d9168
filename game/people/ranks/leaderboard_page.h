#pragma once

#include "engine/ui/scroll_area.h"
#include "framework/ui/timer_text_label.h"
#include "game/lobby/screen/lobby_page.h"
#include "game/people/ranks/leaderboard_score_view.h"

namespace vantrel {

/// The lobby's page with the weekly contest.
class MainLeaderboardView : public LobbyPageView {
public:
    Ref<TimerTextLabel> _endsIn;
    Ref<ScrollArea> _scrollRect;
    Ref<LeaderboardScoreView> _row;  ///< copied for each player
    Ref<SceneObject> _message;       ///< in place of the list

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(MainLeaderboardView, (LobbyPageView), (_endsIn, _scrollRect, _row, _message), (), ())
};

class MainLeaderboardController : public LobbyPageController {
public:
    void OnScreenPositionChange(float position) override;

protected:
    void OnViewLoaded() override;
    bool IsMyView(const BaseView& view) const override {
        return dynamic_cast<const MainLeaderboardView*>(&view) != nullptr;
    }

private:
    MainLeaderboardView* View() const { return static_cast<MainLeaderboardView*>(GetBaseView()); }
    void ShowBoard();

    std::vector<Ref<LeaderboardScoreView>> _rows;
    bool _isCurrent = false;
};

}  // namespace vantrel
