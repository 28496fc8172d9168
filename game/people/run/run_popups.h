#pragma once

#include <optional>

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/shop/try_button_view.h"
#include "game/level/play/level_play.h"

namespace vantrel {

class PlaySamuraiBlitzPopupView : public BasePopupView {
public:
    Ref<TryButtonView> _playButton;
    Ref<SceneObject> _newVersionNote;  ///< in place of that button, while no run can count
    Ref<TimerTextMesh> _endTimerTextMesh;
    Ref<SceneObject> _defaultView, _leaderboardView;  ///< until the player has a time on a board, and then
    Ref<SceneObject> _infoGroup;                      ///< only shown the first time

    BOOST_DESCRIBE_CLASS(PlaySamuraiBlitzPopupView, (BasePopupView),
                         (_playButton, _newVersionNote, _endTimerTextMesh, _defaultView, _leaderboardView,
                          _infoGroup),
                         (), ())
};

/// Invites to a run of the dragonfly race. Players who have a time also see how fast the others are.
class PlaySamuraiBlitzPopupController : public BasePopupController<PlaySamuraiBlitzPopupView> {
public:
    PlaySamuraiBlitzPopupController() { DefaultAssetName = "PlaySamuraiBlitzPopup"; }

protected:
    void OnViewLoaded() override;
};

class SamuraiBlitzCompletePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _homeButton;
    Ref<Label> _currentTime, _bestTime;
    Ref<SceneObject> _newBest;
    Ref<SceneObject> _tooLate;  ///< in place of the best time

    BOOST_DESCRIBE_CLASS(SamuraiBlitzCompletePopupView, (BasePopupView),
                         (_homeButton, _currentTime, _bestTime, _newBest, _tooLate), (), ())
};

/// Tells the time of a run that was finished, and the best one. Both are milliseconds; the best one is never
/// worse than this one. There is none when the race was over before the run.
class SamuraiBlitzCompletePopupController : public BasePopupController<SamuraiBlitzCompletePopupView> {
public:
    SamuraiBlitzCompletePopupController(int currentTime, std::optional<int> bestTime)
        : _currentTime(currentTime), _bestTime(bestTime) {
        DefaultAssetName = "SamuraiBlitzCompletePopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const int _currentTime;
    const std::optional<int> _bestTime;
};

class SamuraiBlitzOverPopupView : public BasePopupView {
public:
    Ref<ExtendedText> _outOfSpace;  ///< why the run was lost: a full rack or a bomb
    Ref<ExtendedButton> _homeButton;
    Ref<TryButtonView> _playButton;
    Ref<SceneObject> _newVersionNote;  ///< in place of that button, while no run can count

    BOOST_DESCRIBE_CLASS(SamuraiBlitzOverPopupView, (BasePopupView),
                         (_outOfSpace, _homeButton, _playButton, _newVersionNote), (), ())
};

/// Tells that a run was lost, and offers another one.
class SamuraiBlitzOverPopupController : public BasePopupController<SamuraiBlitzOverPopupView> {
public:
    explicit SamuraiBlitzOverPopupController(StoppedBy stoppedBy) : _stoppedBy(stoppedBy) {
        DefaultAssetName = "SamuraiBlitzOverPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const StoppedBy _stoppedBy;
};

}  // namespace vantrel
