#include "game/lobby/garden/scene_reward_popup.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/render/draw_groups.h"
#include "engine/ui/image.h"
#include "engine/views/view_files.h"
#include "framework/platform/feedback.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/rewards/on_screen.h"
#include "game/level/play/gameplay_feature.h"
#include "game/lobby/garden/scene_feature.h"

namespace vantrel {

void SceneRewardTileCanvasView::RunTilesAnimation(SceneObject& tiles, Drawable& title, int level,
                                                  std::function<void()> onComplete) {
    constexpr float interval = 0.12f, flightTime = 0.5f, timeToSee = 0.7f, fadeTime = 0.3f;
    constexpr float powerUpsTime = 1.6f;  // those of the reward fly to the same button
    _playText->Translate("Level {0}", std::vector<std::string>{std::to_string(level)});
    const Vec2 center = _playButton->Rect()->WorldCenter();
    Tweens& tweens = *Engine().tweens;
    float delay = 0;
    for (const auto& tile : tiles.Children()) {
        if (!tile->IsActive()) continue;
        SceneObject& flying = CopyOnto(Object(), *tile);
        tile->Get<Image>()->SetAlpha(0);
        tweens.Move(flying, {center.x, center.y, flying.WorldPosition().z}, flightTime)
            ->SetEase(Ease::InCubic)
            ->SetDelay(delay)
            ->OnComplete([this, &flying] {
                flying.Destroy();
                ScaleUpAndDown();
            });
        delay += interval;
    }
    tweens.Fade(title, 0, flightTime)->SetDelay(delay - interval);
    const float end = std::max(delay + timeToSee, powerUpsTime);  // the last one has landed by then
    tweens.DelayedCall(this, end, std::move(onComplete));
    tweens.Fade(*Object().Get<CanvasGroup>(), 0, fadeTime)->SetDelay(end);
    Object().Destroy(end + fadeTime);
}

/// Makes the button smaller for a moment, as if something had hit it.
void SceneRewardTileCanvasView::ScaleUpAndDown() {
    constexpr float time = 0.1f;
    Engine().tweens->KillTarget(*_playButton);
    _playButton->SetLocalScale(1);
    Engine().tweens->PunchScale(*_playButton, {-0.1f, -0.1f}, time, 1);
    PlaySound("sfx_tile_board");
    Vibrate(VibrationTarget::CurrencyCounter);
}

Items SceneRewardPopupController::Reward() const { return GetFeature<SceneFeature>()->WaitingSceneReward(); }

std::function<void()> SceneRewardPopupController::Payment() {
    return [scenes = GetFeature<SceneFeature>()] { scenes->DepositSceneReward(); };
}

bool SceneRewardPopupController::IsDoubledByPass() const {
    return GetFeature<PremiumFeature>()->WasPurchased();
}

std::string SceneRewardPopupController::DoublingAd() const {
    return GetFeature<AdsFeature>()->Offers().active && !IsDoubledByPass() ? "Scene x2 Reward" : "";
}

std::function<void()> SceneRewardPopupController::Doubling() const {
    return [scenes = GetFeature<SceneFeature>()] { scenes->DoubleSceneReward(); };
}

void SceneRewardPopupController::OnViewLoaded() {
    const SceneCompletePopupView& view = *View();
    if (GetFeature<SceneFeature>()->IsCurrentSceneCompleted()) {  // there is no next one
        RectTransform& frame = *view._frame->Rect();
        frame.SetSize(frame.Size() - Vec2{0, view._news->Rect()->Size().y});
    }
    BaseRewardPopupController::OnViewLoaded();
}

void SceneRewardPopupController::OnClaimClick() {
    if (_flights > 0) return;
    _flights = 2;
    SceneObject* air = View()->Engine().views->Create(View()->GetScene(), "NewTilesFlight", nullptr);
    air->Get<SceneRewardTileCanvasView>()->RunTilesAnimation(
        *View()->tilesContainer, *View()->_newsTitle, GetFeature<GameplayFeature>()->CurrentLevel(),
        WhileAlive([this] { OnCurrencyAnimFinished(); }));
    BaseRewardPopupController::OnClaimClick();
}

void SceneRewardPopupController::OnCurrencyAnimFinished() {
    if (--_flights == 0) View()->Close();
}

void SceneRewardPopupController::OnPreClose() { Payment()(); }

}  // namespace vantrel
