#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"
#include "game/people/ranks/contest_results.h"

namespace vantrel {

/// One player's row on a board. Who the player is may come later than the score; grey shapes stand there
/// until then.
class LeaderboardScoreView : public BaseView {
public:
    Ref<Label> _positionLabel, _playerNameLabel, _scoreLabel;
    Ref<Image> _playerIcon, _frame, _positionBackground;
    Ref<SceneObject> _currentPlayerBackground;
    Ref<SceneObject> _profileDataGroup, _skeletonGroup;

    /// Shows a player. `place` counts from 1. The first three have a medal for it. A player without an id
    /// stands for a place that nobody has taken. Rows with a place for a prize have one called "prize".
    void Show(size_t place, const PlayerScore& player, const std::string& score, const Items& prize = {});

    /// Shows the end of a board below and in place of this row, one after the other and the winner last.
    void ShowResults(const std::vector<ResultPlayerScore>& results,
                     const std::function<std::string(int score)>& scoreText);

    BOOST_DESCRIBE_CLASS(LeaderboardScoreView, (BaseView),
                         (_positionLabel, _playerNameLabel, _scoreLabel, _playerIcon, _frame,
                          _positionBackground, _currentPlayerBackground, _profileDataGroup, _skeletonGroup),
                         (), ())

private:
    void ShowProfile();

    std::string _userId;
    Subscription _profiles;
};

}  // namespace vantrel
