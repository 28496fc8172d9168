#pragma once

#include <optional>

#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/pooled_scroll_rect.h"
#include "framework/ui/tabs.h"
#include "framework/ui/timer_text_mesh.h"
#include "framework/ui/ui_refresh_view.h"
#include "game/lobby/screen/lobby_page.h"
#include "game/people/ranks/leaderboard_feature.h"
#include "game/people/ranks/leaderboard_score_view.h"

namespace vantrel {

/// The lobby's page with the boards: the week's contest, all players of all time, friends and team.
class MainLeaderboardView : public LobbyPageView {
public:
    Ref<BaseTabHolderView> _toggleGroup;
    Ref<BaseTabHolderView> _worldCountryGroup;  ///< which players of all time
    Ref<TimerTextMesh> _timerText;              ///< until the contest ends
    Ref<ExtendedText> _scoreTitle;
    Ref<ExtendedButton> _infoButton, _continueButton;
    Ref<SceneObject> _newVersionNote;  ///< in place of that button, while only a newer game knows the prize

    Ref<PooledScrollRect> _recyclableScrollRect;
    Ref<LeaderboardScoreView> _additionalPlayerView;  ///< the player, while their own row is out of sight
    Ref<SceneObject> _loadingSpin;

    // In place of a list:
    Ref<ExtendedText> _message;
    Ref<TimerTextMesh> _startInTimer;
    Ref<ExtendedButton> _playButton;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(MainLeaderboardView, (LobbyPageView),
                         (_toggleGroup, _worldCountryGroup, _timerText, _scoreTitle, _infoButton,
                          _continueButton, _newVersionNote, _recyclableScrollRect, _additionalPlayerView,
                          _loadingSpin, _message, _startInTimer, _playButton),
                         (), ())
};

class MainLeaderboardController : public LobbyPageOf<MainLeaderboardView> {
public:
    void OnScreenPositionChange(float position) override;

protected:
    void OnViewLoaded() override;

private:
    enum class Tab { Weekly, Players, Friends, Team };  ///< in the order of the view
    static constexpr float FirstPause = 10;             ///< in seconds

    Tab CurrentTab() const { return static_cast<Tab>(View()->_toggleGroup->CurrentTabIndex()); }
    LeaderboardType PlayersType() const {
        return static_cast<LeaderboardType>(View()->_worldCountryGroup->CurrentTabIndex());
    }

    void OpenTab();
    void Fetch();
    void ShowWeek();
    void ShowScores(const PlayerScores& scores);
    void ShowMessage();
    void TryAgainLater();
    void ShowRow(LeaderboardScoreView& row, const PlayerScore& player, size_t place) const;
    void ShowPinnedRow() const;
    void EndLoading();

    std::optional<PooledScrollRectController<PlayerScore, LeaderboardScoreView>> _rows;
    size_t _ownPlace = 0;  ///< in `_rows`; their count without a row
    bool _isLoading = false, _isScreenActive = false;
    float _backoff = FirstPause;  ///< with a server that can't be reached
    std::shared_ptr<Timer> _nextTry;
};

}  // namespace vantrel
