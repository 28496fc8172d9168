#pragma once

#include <vector>

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/events/streak/streak_rules.h"
#include "game/goods/occasions/summary_widget.h"

namespace vantrel {

class BaseStreakFeature;

/// One win in the strip: a lantern, or the chest that it leads to.
class EGSStreakTileView : public BaseView {
public:
    Ref<Label> _streakLabel;
    Ref<SceneObject> _streakIcon, _lightsOn, _checkmarkIcon;
    Ref<Image> _chest, _openChest;  ///< the open one once it is collected
    Ref<ParticleSystem> _hitParticle;
    // How high the player stands: on a lantern, or on the lid of a chest.
    float _defaultAvatarOffset = 0, _closedChestAvatarOffset = 0, _openedChestAvatarOffset = 0;

    float AvatarOffset() const;

    BOOST_DESCRIBE_CLASS(EGSStreakTileView, (BaseView),
                         (_streakLabel, _streakIcon, _lightsOn, _checkmarkIcon, _chest, _openChest,
                          _hitParticle, _defaultAvatarOffset, _closedChestAvatarOffset,
                          _openedChestAvatarOffset),
                         (), ())
};

class EGSStreakView : public BaseView {
public:
    Ref<SceneObject> _winTheme, _dragonTheme;
    Ref<SceneObject> _bulletScroll;  ///< the strip, seen through a window that is as wide as five wins
    Ref<EGSStreakTileView> _winTile, _dragonTile;
    Ref<SceneObject> _frameContainer;   ///< the player
    Ref<SceneObject> _futureChestView;  ///< while the next chest is out of sight
    Ref<Image> _futureChestIcon;
    Ref<Label> _futureChestLabel;
    Ref<SceneObject> _completedPanel;
    Ref<TimerTextMesh> _completedTimer;
    Ref<Animator> _scrollOpenAnimator;  ///< unrolls the strip for the first win

    float _streakJumpDelay = 0.2f;
    float _jumpDuration = 0.5f, _jumpPower = 70;
    float _jumpScale = 1.2f;          ///< of the player at the height of the jump
    float _moveDuration = 0.3f;       ///< of the next chest to its place
    float _twiggleScaleValue = 1.1f;  ///< of a chest that is near, while it turns to and fro
    float _twiggleDuration = 0.16f;   ///< of each turn

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(EGSStreakView, (BaseView),
                         (_winTheme, _dragonTheme, _bulletScroll, _winTile, _dragonTile, _frameContainer,
                          _futureChestView, _futureChestIcon, _futureChestLabel, _completedPanel,
                          _completedTimer, _scrollOpenAnimator, _streakJumpDelay, _jumpDuration, _jumpPower,
                          _jumpScale, _moveDuration, _twiggleScaleValue, _twiggleDuration),
                         (), ())
};

/// The strip of wins in the summary of a won level, where the player jumps on to the win that was just added.
class EGSStreakController : public SummaryWidgetController<EGSStreakView> {
public:
    bool Prepare() override;
    void PlayAnimation(Done onComplete) override;
    void PlayAnimationInstantly() override;

private:
    void InitializeTower();
    /// Whether the strip is still rolled up, as it is before the first win.
    bool IsScrollHidden() const { return _state.wins == 1 && !_state.openAnimationShowed; }
    void Land(bool isInstant);
    Vec3 GetIndexPosition(int win) const;
    Vec2 ScrollOf(int win) const;
    EGSStreakTileView* GetBulletWithIndex(int win) const;
    /// The win at the right end, for a player who stands on this one.
    int LastInSight(int win) const;
    /// Shows the next chest in place of the tile at the right end, while it is farther away.
    void TryShowOrHideFutureChest(int win);
    /// Lets the tile below that chest come out, and hides the one that the strip brings there.
    void SwapCoveredTile(int win);
    /// Moves that chest to its own place, now that the strip has brought it into sight.
    void HideAndJumpChest(EGSStreakTileView& tile);
    void PutChestInPlace();
    /// Lets the next chest wobble when few wins are missing.
    void TryPlayNearCompletionAnimation(int win);

    BaseStreakFeature* _streakFeature = nullptr;  ///< none when there is nothing to show
    // The streak as it was when the level was won: its cycle may end while the player looks.
    StreakMilestones _milestones;
    WinStreakEventState _state;
    bool _isComplete = false;

    Ref<EGSStreakTileView> _tile;  ///< copied for each win
    std::vector<Ref<EGSStreakTileView>> _bulletViews;
    Ref<EGSStreakTileView> _awaitsChest;  ///< while the chest flies there
    Vec2 _bulletScrollPosition;           ///< of the strip, when it shows the first win
    Vec2 _playerScale;                    ///< once the player stands there
    Done _onComplete;
    bool _hasLanded = false, _isNearCompletionPlaying = false;
};

}  // namespace vantrel
