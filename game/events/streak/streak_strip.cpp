#include "game/events/streak/streak_strip.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/events/streak/base_streak_feature.h"
#include "game/events/streak/streak_records.h"
#include "game/goods/rewards/chest_skins.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/level/outcome/summary_records.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

float EGSStreakTileView::AvatarOffset() const {
    if (_openChest->Object().IsActiveSelf()) return _openedChestAvatarOffset;
    return _chest->Object().IsActiveSelf() ? _closedChestAvatarOffset : _defaultAvatarOffset;
}

BaseController* EGSStreakView::CreateController(BaseController& parent) {
    return &parent.CreateOver<EGSStreakController>(*this);
}

bool EGSStreakController::Prepare() {
    const auto* summary = GetFeature<GameContentFeature>()->Settings(&SummarySettings::endGameSummary);
    if (summary && summary->winStreakIndicator.active) {
        for (BaseStreakFeature* feature : GetService<FeatureResolver>()->All<BaseStreakFeature>()) {
            if (!_streakFeature && feature->IsActive() && feature->EventState().wins > 0)
                _streakFeature = feature;
        }
    }
    if (!_streakFeature) return false;
    _milestones = _streakFeature->Milestones();
    _state = _streakFeature->EventState();
    _isComplete = _streakFeature->IsComplete();
    EGSStreakView& view = *View();
    const bool isDragon = _streakFeature == GetFeature<DragonStreakFeature>();
    view._winTheme->SetActive(!isDragon);
    view._dragonTheme->SetActive(isDragon);
    _tile = isDragon ? view._dragonTile : view._winTile;
    view._completedPanel->SetActive(_isComplete);
    view._bulletScroll->SetActive(!_isComplete);
    view._futureChestView->SetActive(false);
    if (_isComplete)
        view._completedTimer->SetTime(_streakFeature->GetRemainingTime());
    else
        InitializeTower();
    if (_streakFeature->WasAtTop()) PlayAnimationInstantly();  // there is nowhere to jump from
    return true;
}

void EGSStreakController::InitializeTower() {
    EGSStreakView& view = *View();
    const float step = _tile->Object().Rect()->Size().x;
    for (int win = 1; win <= TotalWinsRequired(_milestones); ++win) {
        SceneObject& object = _tile->Object().Copy(view._bulletScroll.Get());
        object.SetSiblingIndex(0);
        object.Rect()->SetAnchoredPosition({step * (static_cast<float>(win) - 0.5f), 0});
        auto& tile = *object.Get<EGSStreakTileView>();
        const int milestone = GetMilestoneByWinsAmount(_milestones, win);
        const bool hasReward = HasReward(_milestones, win);
        tile._streakLabel->SetText(std::to_string(win));
        tile._streakIcon->SetActive(!hasReward);
        const bool isCollected = hasReward && milestone <= _state.lastClaimedMilestoneId;
        tile._chest->Object().SetActive(hasReward && !isCollected);
        tile._openChest->Object().SetActive(isCollected);
        if (hasReward) {
            const Items reward = FromGameContentItem(_milestones[static_cast<size_t>(milestone)].reward);
            const ChestSkinData skin =
                ChestSkinOf(reward.HasChest() ? reward._chests.front()._skin : std::string());
            tile._chest->SetSprite(view.Engine().assets->FindSprite(skin.IconClosed));
            tile._openChest->SetSprite(view.Engine().assets->FindSprite(skin.IconOpened));
            ContentsHint::Give(tile._chest->Object(), Unpacked(reward));
        }
        tile._lightsOn->SetActive(win < _state.wins);
        tile._checkmarkIcon->SetActive(hasReward && (win < _state.wins || isCollected));
        _bulletViews.emplace_back(tile);
    }
    for (const auto& tile : {view._winTile, view._dragonTile}) tile->Object().SetActive(false);
    const int before = _state.wins - 1;
    _bulletScrollPosition = view._bulletScroll->Rect()->AnchoredPosition();
    view._bulletScroll->Rect()->SetAnchoredPosition(ScrollOf(before));
    view._frameContainer->SetLocalPosition(GetIndexPosition(before));
    _playerScale = view._frameContainer->LocalScale();
    if (before == 0) view._frameContainer->SetLocalScale(0);
    TryShowOrHideFutureChest(before);
    TryPlayNearCompletionAnimation(before);
    if (IsScrollHidden()) view._scrollOpenAnimator->Pose("StripOpen", 0);
}

EGSStreakTileView* EGSStreakController::GetBulletWithIndex(int win) const {
    return 1 <= win && win <= static_cast<int>(_bulletViews.size())
               ? _bulletViews[static_cast<size_t>(win) - 1].Get()
               : nullptr;
}

/// Where the player stands after this many wins. Before the first win that is the first place, where the
/// player is not shown yet.
Vec3 EGSStreakController::GetIndexPosition(int win) const {
    const EGSStreakTileView& tile = *GetBulletWithIndex(std::max(win, 1));
    return tile.Object().LocalPosition() + Vec3{0, tile.AvatarOffset(), 0};
}

Vec2 EGSStreakController::ScrollOf(int win) const {
    const int first = FirstWinInStrip(_milestones, _state, win);
    return _bulletScrollPosition - Vec2{_tile->Object().Rect()->Size().x * static_cast<float>(first - 1), 0};
}

int EGSStreakController::LastInSight(int win) const {
    return FirstWinInStrip(_milestones, _state, win) + MaxStepsPerScreen - 1;
}

void EGSStreakController::TryShowOrHideFutureChest(int win) {
    const int chest = GetNextChestIndex(_milestones, _state, win), last = LastInSight(win);
    View()->_futureChestView->SetActive(chest > last);
    View()->_futureChestLabel->SetText(std::to_string(chest));
    if (const EGSStreakTileView* tile = GetBulletWithIndex(chest))
        View()->_futureChestIcon->SetSprite(tile->_chest->GetSprite());
    for (int i = 1; EGSStreakTileView* tile = GetBulletWithIndex(i); ++i)
        tile->Object().SetActive(chest <= last || i != last);
}

void EGSStreakController::SwapCoveredTile(int win) {
    EGSStreakTileView* now = GetBulletWithIndex(LastInSight(win));
    EGSStreakTileView* before = GetBulletWithIndex(LastInSight(win - 1));
    if (!View()->_futureChestView->IsActiveSelf() || now == before) return;
    now->Object().SetActive(false);
    before->Object().SetActive(true);
    before->Object().SetLocalScale(0);
    View()->Engine().tweens->Scale(before->Object(), 1, View()->_jumpDuration)->SetEase(Ease::InQuad);
}

void EGSStreakController::HideAndJumpChest(EGSStreakTileView& tile) {
    const float flightTime = View()->_moveDuration;
    SceneObject& chest = *View()->_futureChestView;
    Tweens& tweens = *View()->Engine().tweens;
    _awaitsChest = tile;
    chest.SetActive(true);
    tile._chest->Object().SetActive(false);
    View()->_futureChestLabel->Object().SetActive(false);  // the tile has a number of its own
    PlaySound("sfx_jump");
    tweens.Move(chest, tile._chest->Object().WorldPosition(), flightTime)->SetEase(Ease::OutSine);
    tweens.Scale(chest, 0.6f, flightTime)->OnComplete([this, &tile] {
        PutChestInPlace();
        tile._hitParticle->Play();
        Vibrate(VibrationTarget::EndGameSummaryStandard);
    });
}

void EGSStreakController::PutChestInPlace() {
    if (!_awaitsChest) return;
    View()->_futureChestView->SetActive(false);
    std::exchange(_awaitsChest, {})->_chest->Object().SetActive(true);
}

void EGSStreakController::TryPlayNearCompletionAnimation(int win) {
    const auto* summary = GetFeature<GameContentFeature>()->Settings(&SummarySettings::endGameSummary);
    const int next = GetNextChestIndex(_milestones, _state, _state.wins);
    EGSStreakTileView* tile = GetBulletWithIndex(next);
    if (_isNearCompletionPlaying || !tile || !summary || next == _state.wins ||
        next - win > summary->winStreakIndicator.animationThresholdInLevel)
        return;
    _isNearCompletionPlaying = true;
    Tweens& tweens = *View()->Engine().tweens;
    const float large = View()->_twiggleScaleValue;
    // If the tile is out of sight, its picture at the right end wobbles instead.
    for (SceneObject* chest : {&tile->_chest->Object(), &View()->_futureChestIcon->Object()}) {
        const auto wobble = tweens.NewSequence(chest);
        for (const auto& [angle, size] : {std::pair{14.0f, large}, {-10.0f, large}, {0.0f, 1.0f}}) {
            wobble->Append(tweens.Rotate(*chest, angle, View()->_twiggleDuration));
            wobble->Join(tweens.Scale(*chest, size, View()->_twiggleDuration));
        }
        wobble->AppendInterval(1);
        wobble->SetLoops(-1);
    }
}

void EGSStreakController::PlayAnimation(Done onComplete) {
    if (_isComplete || _hasLanded) return Report(onComplete);
    _onComplete = std::move(onComplete);
    EGSStreakView& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    const int win = _state.wins;
    float delay = view._streakJumpDelay;
    if (IsScrollHidden()) {
        // Written with the next save; it is only for show.
        _streakFeature->EventState().openAnimationShowed = true;
        PlaySound("sfx_page_swipe");
        view._scrollOpenAnimator->Play("StripOpen");
        delay += view._scrollOpenAnimator->Length();
    }
    tweens.DelayedCall(&view, delay, [this, win, &view, &tweens] {
        if (_hasLanded) return;
        PlaySound("sfx_jump");
        PlaySound("sfx_star");
        // Linear like the jump, or the player would leave the strip on the way.
        tweens.MoveAnchored(*view._bulletScroll, ScrollOf(win), view._jumpDuration)->SetEase(Ease::Linear);
        SwapCoveredTile(win);
        tweens.JumpLocal(*view._frameContainer, GetIndexPosition(win), view._jumpPower, view._jumpDuration)
            ->OnComplete(WhileAlive([this] { Land(false); }));
        const auto pulse = tweens.NewSequence(view._frameContainer.Get());
        for (const float size : {view._jumpScale, 1.0f})
            pulse->Append(tweens.Scale(*view._frameContainer, _playerScale * size, view._jumpDuration / 2));
    });
}

void EGSStreakController::PlayAnimationInstantly() {
    if (_isComplete) return;
    EGSStreakView& view = *View();
    for (const auto& tile : _bulletViews) {
        view.Engine().tweens->KillTarget(tile->Object());
        tile->Object().SetLocalScale(1);
    }
    for (const SceneObject* moving :
         {&view.Object(), view._frameContainer.Get(), view._bulletScroll.Get(), view._futureChestView.Get()})
        view.Engine().tweens->KillTarget(*moving);
    view._scrollOpenAnimator->Pose("StripOpen", 1);
    view._frameContainer->SetLocalPosition(GetIndexPosition(_state.wins));
    view._frameContainer->SetLocalScale(_playerScale);
    view._bulletScroll->Rect()->SetAnchoredPosition(ScrollOf(_state.wins));
    PutChestInPlace();
    _onComplete = {};
    Land(true);
}

void EGSStreakController::Land(bool isInstant) {
    if (std::exchange(_hasLanded, true)) return;
    const int win = _state.wins;
    bool isReward = false;
    if (EGSStreakTileView* tile = GetBulletWithIndex(win)) {
        isReward = tile->_chest->Object().IsActiveSelf();
        tile->_lightsOn->SetActive(true);
        if (isReward) tile->_checkmarkIcon->SetActive(true);
        if (isReward && !isInstant) {
            SceneObject& check = *tile->_checkmarkIcon;
            check.SetLocalScale(0);
            View()->Engine().tweens->Scale(check, 1, View()->_moveDuration)->SetEase(Ease::OutBack);
        }
    }
    const bool wasFar = View()->_futureChestView->IsActiveSelf();
    TryShowOrHideFutureChest(win);
    if (wasFar && !View()->_futureChestView->IsActiveSelf() && !isInstant)
        HideAndJumpChest(*GetBulletWithIndex(GetNextChestIndex(_milestones, _state, win)));
    TryPlayNearCompletionAnimation(win);
    if (!isInstant) {
        Vibrate(isReward ? VibrationTarget::EndGameSummaryStrong : VibrationTarget::EndGameSummaryStandard);
        if (isReward) PlaySound("sfx_chest");
    }
    Report(std::exchange(_onComplete, {}));
}

}  // namespace vantrel
