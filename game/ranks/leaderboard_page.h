/*
 * Declares the lobby page with the contest's list: the view holds the scene references, and the
 * controller fills it with rows copied from one template.
 */
#pragma once

#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_area.h"
#include "framework/ui/timer_text_label.h"
#include "game/lobby/lobby_page.h"

namespace vantrel {

class LeaderboardScoreView : public BaseView {
public:
    Ref<Label> _place, _name, _score;
    Ref<Image> _avatar;
    Ref<SceneObject> _mine;

    // The members are named again here for reflection, so a new Ref has to be added to this list
    // too.
    BOOST_DESCRIBE_CLASS(LeaderboardScoreView, (BaseView), (_place, _name, _score, _avatar, _mine), (), ())
};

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
    // Accepts this one kind of view, which is what lets View() use a static_cast without a check.
    bool IsMyView(const BaseView& view) const override {
        return dynamic_cast<const MainLeaderboardView*>(&view) != nullptr;
    }

private:
    MainLeaderboardView* View() const { return static_cast<MainLeaderboardView*>(GetBaseView()); }
    void ShowBoard();

    // Refs to the copied rows, kept apart from the template in the view.
    std::vector<Ref<LeaderboardScoreView>> _rows;
    bool _isCurrent = false;
};

}  // namespace vantrel
