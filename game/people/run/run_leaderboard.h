#pragma once

#include <vector>

#include "engine/ui/scroll_area.h"
#include "framework/controllers/sub_controller.h"
#include "framework/ui/localized_text.h"
#include "game/people/ranks/leaderboard_score_view.h"

namespace vantrel {

class SamuraiBlitzLeaderboardView : public BaseView {
public:
    Ref<ScrollArea> _scrollRect;
    Ref<LeaderboardScoreView> _playerViewTemplate;
    Ref<LeaderboardScoreView> _additionalPlayerView;  ///< the player, while their own row is out of sight
    Ref<SceneObject> _loadingSpin, _message;  ///< while the list is on its way, and when it can't come
    Ref<ExtendedText> _unsentText;            ///< while the server has not heard of the player's time
    float _moveTime = 0.5f;                   ///< of a row to its new place
    float _scrollSpeed = 1300;                ///< of the player's climb, in units a second

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(SamuraiBlitzLeaderboardView, (BaseView),
                         (_scrollRect, _playerViewTemplate, _additionalPlayerView, _loadingSpin, _message,
                          _unsentText, _moveTime, _scrollSpeed),
                         (), ())
};

/// Lists the players of a race by their times. Who has become faster climbs past the others.
class SamuraiBlitzLeaderboardController : public SubController<SamuraiBlitzLeaderboardView> {
protected:
    void OnViewLoaded() override;

private:
    struct Row {
        PlayerScore player;
        Ref<LeaderboardScoreView> view;
    };

    /// Shows the board. Rows that are there already slide to their new places for so long.
    void ShowBoard(float slideTime);
    void ArrangeRows(PlayerScores players, float slideTime);
    void ShowAnswer() const;
    void ShowRow(size_t place) const;
    void ScrollTo(float place) const;
    void ShowPinnedRow() const;
    void PlanClimb();
    void TryClimb();
    void ClimbTo(float place);

    std::vector<Row> _rows;             ///< in the order of their places
    size_t _currentPlayerPosition = 0;  ///< in `_rows`; their count without a row
    bool _isOutOfReach = false;         ///< the server, when it was asked last
    bool _isClimbPlanned = false, _isClimbing = false;
};

}  // namespace vantrel
