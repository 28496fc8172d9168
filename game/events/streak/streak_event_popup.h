#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/scroll_area.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/events/streak/base_streak_feature.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

/// One floor of the tower, for one win. Where it leads to a reward, it shows what it is.
class WinStreakTowerTileView : public BaseView {
public:
    Ref<SceneObject> _body;   ///< what bends with the tower
    Ref<SceneObject> _place;  ///< where the player stands
    Ref<SceneObject> _lightsOn;
    Ref<Label> _streakTxt;
    Ref<PackageViewV2> _packageView;
    Ref<SceneObject> _claimedSign;
    std::vector<Ref<SceneObject>> _birdGRP;  ///< one of them may be here

    void MarkAsClaimed(bool isOn);
    void ShowReward(const Items& reward, bool isClaimed);
    /// Lets its chest stand open from now on.
    void ShowChestOpenedAnim();

    static constexpr FieldNote fieldNotes[] = {{"_packageView", MayBeUnset}, {"_claimedSign", MayBeUnset}};

private:
    std::string _openChest;  ///< its sprite

    BOOST_DESCRIBE_CLASS(WinStreakTowerTileView, (BaseView),
                         (_body, _place, _lightsOn, _streakTxt, _packageView, _claimedSign, _birdGRP), (), ())
};

class WinStreakEventPopupView : public BasePopupView {
public:
    Ref<ScrollArea> _scrollRect;
    Ref<WinStreakTowerTileView> _tile, _milestoneTile, _roofTile;
    Ref<SceneObject> _profile;
    Ref<Image> _profileRays;  ///< behind the player, on the way up
    Ref<ExtendedButton> closeBtn, _infoBtn;
    Ref<TimerTextMesh> _timer;

    float _towerStartYPos = 0, _paddingTop = 0;
    float _taper = 0;                  ///< how much narrower the top is than the bottom
    float _sway = 0;                   ///< how far the tower winds to the sides
    float animationDelay = 0.5f;       ///< until anything moves
    float screenAnimationTime = 1.6f;  ///< of the first look, from the top down to the foot
    float iconAnimationTime = 0.34f;   ///< of each step that the player climbs

    void SetButtonsActive(bool isActive);

    BOOST_DESCRIBE_CLASS(WinStreakEventPopupView, (BasePopupView),
                         (_scrollRect, _tile, _milestoneTile, _roofTile, _profile, _profileRays, closeBtn,
                          _infoBtn, _timer, _towerStartYPos, _paddingTop, _taper, _sway, animationDelay,
                          screenAnimationTime, iconAnimationTime),
                         (), ())
};

/// Shows a streak as a tower, a floor for each win. The player climbs what was won since the last visit, or
/// falls when the streak is lost, and gets the rewards on the way.
class WinStreakEventPopupController : public BasePopupController<WinStreakEventPopupView> {
public:
    explicit WinStreakEventPopupController(BaseStreakFeature& feature) : _feature(feature) {
        DefaultAssetName = feature.Identity().MainPopup;
    }

protected:
    void OnViewLoaded() override;

private:
    void ForgetWhatWasWonAgain();
    void InitTowerTiles();
    void Welcome();
    void Explain();
    void ProceedSoon();
    void Proceed();
    void ShowMovingAvatarAnimation(int from);
    void Fall(int from);
    void DepositRewards();
    void OnRewardsHandedOut();
    void OnCloseBtnClick();

    /// The place of a win's floor in the content; for no win it is the foot of the tower.
    Vec3 PlaceOf(int win) const;
    float ScrollTo(float height) const;
    void Scroll(float to, float seconds, std::function<void()> onComplete = {});

    BaseStreakFeature& _feature;
    std::vector<Ref<WinStreakTowerTileView>> _towerTiles;  ///< of the first win first
    Vec3 _foot;
    bool _isClosing = false, _hasCollected = false;
};

}  // namespace vantrel
