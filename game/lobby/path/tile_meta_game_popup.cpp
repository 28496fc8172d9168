#include "game/lobby/path/tile_meta_game_popup.h"

#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/lobby/path/tile_meta_game_feature.h"

namespace vantrel {

void MetaGameRewardView::SetCollected(bool isCollected) {
    _picture->GetMaterial().SetFloat("_Grey", isCollected ? 0 : 1);
}

void MetaGameRewardView::Init(Vec2 place, bool isCollected) {
    SetCollected(isCollected);
    const Vec2 target = _targetPosition->Rect()->WorldCenter();
    const Vec2 start = isCollected ? target : place;
    Object().SetWorldPosition({start.x, start.y, 0});
}

void MetaGameRewardView::Animate(float delay) {
    constexpr float arc = 160;
    Tweens& tweens = *Engine().tweens;
    const Vec2 target = Object().Parent()->ToLocal(_targetPosition->Rect()->WorldCenter());
    tweens.DelayedCall(this, delay, [this] {
        SetCollected(true);
        PlaySound("sfx_reveal");
        Vibrate(VibrationTarget::LobbyFeatureGained);
    });
    tweens.JumpLocal(Object(), {target.x, target.y, 0}, arc, _animTime)
        ->SetEase(Ease::InOutSine)
        ->SetDelay(delay);
}

Vec2 TileMetaGamePopupView::PlaceAt(float share) const {
    constexpr float bends = 3 * 3.1416f;
    const Box path = _tilesContainer->Rect()->LocalBox();
    return {Lerp(path.min.x, path.max.x, share), std::sin(share * bends) * path.max.y};
}

void TileMetaGamePopupView::PlayProgressAnimation(const TileMetaGameProgress& progress, int tilesPerLevel,
                                                  std::function<void()> onComplete) {
    Tweens& tweens = *Engine().tweens;
    _completedTitle->SetActive(false);
    _tileSource->SetActive(false);
    const int total = progress.Tier->TotalLevelsRequired(), stones = total * tilesPerLevel;
    const int before = (progress.Levels - 1) * tilesPerLevel;
    const Vec3 source = _tileSource->LocalPosition();
    float delay = _animStartDelay;
    for (int i = 0; i < before + tilesPerLevel; ++i) {
        SceneObject& stone = _tileSource->Copy(_tilesContainer.Get());
        const Vec2 place = PlaceAt((static_cast<float>(i) + 0.5f) / static_cast<float>(stones));
        stone.SetLocalPosition({place.x, place.y, 0});
        stone.SetActive(i < before);
        if (i < before) continue;
        stone.SetLocalPosition(source);
        tweens.DelayedCall(&stone, delay, [&stone] { stone.SetActive(true); });
        tweens.DelayedCall(&stone, delay + _tileFlyTime, [] { PlaySound("sfx_tile_board"); });
        tweens.MoveLocalX(stone, place.x, _tileFlyTime)->SetEase(Ease::OutSine)->SetDelay(delay);
        tweens.MoveLocalY(stone, place.y, _tileFlyTime)->SetEase(Ease::InCubic)->SetDelay(delay);
        tweens.Scale(stone, _tileMidScale, _tileFlyTime / 2)
            ->SetLoops(2, true)
            ->SetEase(Ease::InOutSine)
            ->SetDelay(delay);
        delay += _tileFlyDelay;
    }
    delay += _tileFlyTime;
    const std::vector<int> marks = progress.Marks();
    for (size_t i = 0; i < marks.size() && i < _rewardViews.size(); ++i) {
        constexpr float beside = 110;
        const Vec2 place = PlaceAt(static_cast<float>(marks[i]) / static_cast<float>(total));
        _rewardViews[i]->Init(_tilesContainer->ToWorld(place + Vec2{0, beside}), marks[i] < progress.Levels);
        if (marks[i] != progress.Levels) continue;
        _rewardViews[i]->Animate(delay);
        delay += _rewardViews[i]->AnimTime();
    }
    tweens.DelayedCall(this, delay, std::move(onComplete));
}

void TileMetaGamePopupController::OnViewLoaded() {
    const TileMetaGameConfig& config = GetFeature<TileMetaGameFeature>()->Config();
    View()->PlayProgressAnimation(*config.GetProgressForLevel(_currentLevel), config._animationTilesPerLevel,
                                  [this] { OnProgressAnimationComplete(); });
}

void TileMetaGamePopupController::OnProgressAnimationComplete() {
    Tweens& tweens = *View()->Engine().tweens;
    if (!GetFeature<TileMetaGameFeature>()->WaitingReward().Any()) {
        tweens.DelayedCall(View(), View()->_popupCloseDelay, [this] { View()->Close(); });
        return;
    }
    View()->_completedTitle->SetActive(true);
    PlaySound("sfx_win");
    tweens.DelayedCall(View(), View()->_showRewardPopupDelay, [this] {
        if (Intention() == PopupIntention::Close) return;  // then it comes by itself
        // It covers the path, which has darkened the garden already.
        View()->_completedTitle->SetActive(false);
        GetService<PopupService>()
            ->ShowNew<TileMetaGameRewardPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                         {.IsBlockerTransparent = true})
            .Closed = WhileAlive([this] { View()->Close(); });
    });
}

Items TileMetaGameRewardPopupController::Reward() const {
    return GetFeature<TileMetaGameFeature>()->WaitingReward();
}

std::function<void()> TileMetaGameRewardPopupController::Payment() {
    return [path = GetFeature<TileMetaGameFeature>()] { path->DepositReward(); };
}

std::string TileMetaGameRewardPopupController::DoublingAd() const {
    return GetFeature<AdsFeature>()->Offers().active ? "Scene x2 Reward" : "";
}

std::function<void()> TileMetaGameRewardPopupController::Doubling() const {
    return [path = GetFeature<TileMetaGameFeature>()] { path->DoubleReward(); };
}

}  // namespace vantrel
