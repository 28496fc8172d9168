#include "game/events/streak/streak_event_popup.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/rewards/chest_skins.h"

namespace vantrel {

namespace {

constexpr float FallTime = 1.2f;
constexpr float TurnPerStep = 0.55f;  ///< in radians, of a tower that winds

}  // namespace

void WinStreakTowerTileView::MarkAsClaimed(bool isOn) { _lightsOn->SetActive(isOn); }

void WinStreakTowerTileView::ShowReward(const Items& reward, bool isClaimed) {
    _packageView->Show(reward);
    if (reward.HasChest()) _openChest = ChestSkinOf(reward._chests.front()._skin).IconOpened;
    _claimedSign->SetActive(false);
    if (isClaimed) ShowChestOpenedAnim();
}

void WinStreakTowerTileView::ShowChestOpenedAnim() {
    _claimedSign->SetActive(true);
    if (_openChest.empty()) return;
    SceneObject& chest = *_packageView->PlaceOf(ItemType::Chest).Find("icon");
    chest.Get<Image>()->SetSprite(Engine().assets->FindSprite(_openChest));
}

/// Off while the tower moves, since the windows that these open would lie over its own.
void WinStreakEventPopupView::SetButtonsActive(bool isActive) {
    for (const auto& button : {closeBtn, _infoBtn}) button->SetInteractable(isActive);
}

void WinStreakEventPopupController::OnViewLoaded() {
    WinStreakEventPopupView& view = *View();
    view._timer->SetTime(_feature.GetRemainingTime());
    Listen(view.closeBtn, [this] { OnCloseBtnClick(); });
    Listen(view._infoBtn, [this] { _feature.ShowInfoPopup(); });
    ForgetWhatWasWonAgain();
    InitTowerTiles();
    Welcome();
}

/// Once the new streak is as long as the lost one, there is nothing to buy back, and the player climbs from
/// the foot.
void WinStreakEventPopupController::ForgetWhatWasWonAgain() {
    const auto lost = _feature.TryGetLostProgress();
    if (!lost || _feature.EventState().wins < lost->wins) return;
    _feature.Remember(BaseStreakFeature::LAST_WINS, 0);
    _feature.ForgetLostProgress();
}

void WinStreakEventPopupController::InitTowerTiles() {
    WinStreakEventPopupView& view = *View();
    const StreakMilestones& milestones = _feature.Milestones();
    const int all = TotalWinsRequired(milestones), seen = _feature.Remembered(BaseStreakFeature::LAST_WINS);
    SceneObject& content = *view._scrollRect->Content();
    float height = view._towerStartYPos;
    for (int win = 1; win <= all; ++win) {
        const int milestone = GetMilestoneByWinsAmount(milestones, win);
        const bool hasReward = HasReward(milestones, win);
        const auto& form = win == all ? view._roofTile : hasReward ? view._milestoneTile : view._tile;
        auto& tile = *form->Object().Copy(&content).Get<WinStreakTowerTileView>();
        SceneObject& object = tile.Object();
        object.SetActive(true);
        object.SetSiblingIndex(0);  // the lower ones lie in front
        const float turn = TurnPerStep * static_cast<float>(win);
        object.Rect()->SetPivot({0.5f, 0});
        object.Rect()->SetAnchoredPosition({std::sin(turn) * view._sway, height});
        if (view._sway > 0)
            tile._body->SetLocalRotation(
                -std::atan(std::cos(turn) * TurnPerStep * view._sway / object.Rect()->Size().y) * 57.3f);
        const float scale = 1 - view._taper * static_cast<float>(win) / static_cast<float>(all);
        tile._body->SetLocalScale(scale);
        height += object.Rect()->Size().y * scale;
        tile._streakTxt->SetText(std::to_string(win));
        tile.MarkAsClaimed(win <= seen);
        if (hasReward || win == all) {
            tile.ShowReward(FromGameContentItem(milestones[static_cast<size_t>(milestone)].reward),
                            _feature.EventState().lastClaimedMilestoneId >= milestone);
        }
        const int bird = BirdAtWin(win, all);
        for (int i = 0; i < static_cast<int>(tile._birdGRP.size()); ++i)
            tile._birdGRP[static_cast<size_t>(i)]->SetActive(i == bird);
        _towerTiles.emplace_back(tile);
    }
    for (const auto& form : {view._tile, view._milestoneTile, view._roofTile})
        form->Object().SetActive(false);
    content.Rect()->SetSize({content.Rect()->Size().x, height + view._paddingTop});
    _foot = view._profile->LocalPosition();
    view._profile->SetLocalPosition(PlaceOf(seen));
    view._scrollRect->SetNormalizedPosition({0, ScrollTo(PlaceOf(seen).y)});
}

Vec3 WinStreakEventPopupController::PlaceOf(int win) const {
    if (win <= 0 || _towerTiles.empty()) return _foot;
    const auto& tile = _towerTiles[std::min(static_cast<size_t>(win), _towerTiles.size()) - 1];
    const Vec3 world = tile->_place->WorldPosition();
    const Vec2 local = View()->_scrollRect->Content()->ToLocal({world.x, world.y});
    return {local.x, local.y, 0};
}

/// Where the scroll area stands when this height of the content is in its middle.
float WinStreakEventPopupController::ScrollTo(float height) const {
    const ScrollArea& area = *View()->_scrollRect;
    const Box content = area.Content()->Rect()->LocalBox();
    const float seen = area.Viewport().Rect()->Size().y, hidden = content.max.y - content.min.y - seen;
    return hidden > 0 ? std::clamp((height - content.min.y - seen / 2) / hidden, 0.0f, 1.0f) : 0;
}

void WinStreakEventPopupController::Scroll(float to, float seconds, std::function<void()> onComplete) {
    ScrollArea& area = *View()->_scrollRect;
    area.StopMovement();
    View()
        ->Engine()
        .tweens
        ->To(
            &area, [&area] { return area.NormalizedPosition().y; },
            [&area](float position) {
                area.SetNormalizedPosition({0, position});
            },
            to, seconds)
        ->SetEase(Ease::InOutSine)
        ->OnComplete(std::move(onComplete));
}

/// At the first visit in a cycle, shows the top and then the whole way down.
void WinStreakEventPopupController::Welcome() {
    View()->SetButtonsActive(false);
    Tweens& tweens = *View()->Engine().tweens;
    if (!_feature.IsFirstTime(BaseStreakFeature::FIRST_TIME_OPEN)) {
        return Explain();
    }
    View()->_scrollRect->SetNormalizedPosition({0, 1});
    PlaySound("sfx_fall", View()->animationDelay);
    tweens.DelayedCall(View(), View()->animationDelay,
                       [this] { Scroll(0, View()->screenAnimationTime, WhileAlive([this] { Explain(); })); });
}

/// Explains the tower, unless that was seen. The first visit may have ended before.
void WinStreakEventPopupController::Explain() {
    _feature.ShowInfoOnce(BaseStreakFeature::WS_INFO_SHOWN, WhileAlive([this] { ProceedSoon(); }));
}

/// Whatever covers the tower goes first, so that the climb is seen in full light.
void WinStreakEventPopupController::ProceedSoon() {
    View()->Engine().tweens->DelayedCall(View(), View()->animationDelay, [this] { Proceed(); });
}

void WinStreakEventPopupController::Proceed() {
    if (_feature.TryGetLostProgress())
        return _feature.ShowKeepYourStreakPopup(WhileAlive([this] { ProceedSoon(); }));
    const int seen = _feature.Remembered(BaseStreakFeature::LAST_WINS);
    _feature.EventState().wins < seen ? Fall(seen) : ShowMovingAvatarAnimation(seen);
}

void WinStreakEventPopupController::ShowMovingAvatarAnimation(int from) {
    const int to = std::min(_feature.EventState().wins, static_cast<int>(_towerTiles.size()));
    if (to <= from) return DepositRewards();
    const float stepTime = View()->iconAnimationTime;
    Tweens& tweens = *View()->Engine().tweens;
    tweens.Fade(*View()->_profileRays, 1, stepTime);
    Scroll(ScrollTo(PlaceOf(to).y), stepTime * static_cast<float>(to - from) + 0.2f);
    for (int win = from + 1; win <= to; ++win) {
        const float delay = stepTime * static_cast<float>(win - from - 1);
        tweens.DelayedCall(View(), delay, [this, win, stepTime, &tweens] {
            PlaySound("sfx_star");
            tweens.JumpLocal(*View()->_profile, PlaceOf(win), 60, stepTime * 0.85f);
        });
        tweens.DelayedCall(View(), delay + stepTime * 0.8f, [this, win] {
            _towerTiles[static_cast<size_t>(win) - 1]->MarkAsClaimed(true);
            Vibrate(VibrationTarget::WinStreakClimb);
        });
    }
    tweens.DelayedCall(View(), stepTime * static_cast<float>(to - from) + 0.3f, [this, to, &tweens] {
        tweens.Fade(*View()->_profileRays, 0, View()->iconAnimationTime);
        _feature.Remember(BaseStreakFeature::LAST_WINS, to);
        DepositRewards();
    });
}

void WinStreakEventPopupController::Fall(int from) {
    PlaySound("sfx_fall");
    Vibrate(VibrationTarget::WinStreakFallStart);
    Tweens& tweens = *View()->Engine().tweens;
    const int top = std::min(from, static_cast<int>(_towerTiles.size()));
    for (int win = top; win > 0; --win) {
        tweens.DelayedCall(View(), FallTime * static_cast<float>(top - win) / static_cast<float>(top),
                           [this, win] { _towerTiles[static_cast<size_t>(win) - 1]->MarkAsClaimed(false); });
    }
    Scroll(0, FallTime);
    tweens.MoveLocal(*View()->_profile, _foot, FallTime)
        ->SetEase(Ease::InOutQuad)
        ->OnComplete(WhileAlive([this] {
            Vibrate(VibrationTarget::WinStreakFallEnd);
            _feature.Remember(BaseStreakFeature::LAST_WINS, 0);
            ShowMovingAvatarAnimation(0);
        }));
}

/// Rewards come one after the other, each from its floor, which may lie far below the player by now. A chest
/// stirs before it is opened.
void WinStreakEventPopupController::DepositRewards() {
    constexpr float stirTime = 0.5f;
    const int milestone = WaitingMilestone(_feature.Milestones(), _feature.EventState());
    if (milestone < 0) return OnRewardsHandedOut();
    const int win = GetRequiredWinsForMilestone(_feature.Milestones(), milestone);
    WinStreakTowerTileView& tile = *_towerTiles[static_cast<size_t>(win) - 1];
    Tweens& tweens = *View()->Engine().tweens;
    Scroll(ScrollTo(PlaceOf(win).y), stirTime);
    tweens.PunchScale(tile._packageView->Object(), {0.16f, -0.12f}, stirTime, 4);
    tweens.DelayedCall(View(), stirTime, [this, &tile] {
        const auto onReceived = WhileAlive([this, &tile] {
            tile.ShowChestOpenedAnim();
            _hasCollected = true;
            DepositRewards();
        });
        if (!_feature.CollectMilestone(tile._packageView.Get(), onReceived)) OnRewardsHandedOut();
    });
}

void WinStreakEventPopupController::OnRewardsHandedOut() {
    View()->SetButtonsActive(true);
    if (std::exchange(_hasCollected, false)) {
        Scroll(ScrollTo(PlaceOf(_feature.EventState().wins).y), View()->iconAnimationTime);
        _feature.ShowInterstitial();
    }
    if (_isClosing) View()->Close();
}

/// Hands out what was won while the tower was open, and then closes.
void WinStreakEventPopupController::OnCloseBtnClick() {
    View()->SetButtonsActive(false);
    _isClosing = true;
    DepositRewards();
}

}  // namespace vantrel
