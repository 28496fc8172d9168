#include "game/pastimes/fortune/tiles_of_fortune_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/platform/feedback.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/notices/notice_popup.h"
#include "game/pastimes/fortune/tiles_of_fortune_feature.h"
#include "game/people/friends/invite_friends_feature.h"

namespace vantrel {

namespace {

constexpr float HalfTurn = 0.1f, RevealStep = 0.1f, ShakeTime = 0.35f, ShakeStrength = 9;
constexpr float MissedAlpha = 0.45f, FadeTime = 0.4f;

}  // namespace

BaseController* TilesOfFortuneIconView::CreateController(BaseController& parent) {
    return &parent.CreateOver<IconOf<TilesOfFortuneFeature>>(*this);
}

void TilesOfFortuneTileView::Lay(const Sprite* icon, float iconScale) {
    _icon->SetSprite(icon);
    _icon->Object().SetLocalScale(iconScale);
    _front->SetActive(false);
    _back->SetActive(true);
}

void TilesOfFortuneTileView::FlipAnimation(float delay) {
    Tweens& tweens = *Engine().tweens;
    tweens.Scale(Object(), Vec2{0, 1.08f}, HalfTurn)->SetDelay(delay)->OnComplete([this, &tweens] {
        _back->SetActive(false);
        _front->SetActive(true);
        tweens.Scale(Object(), 1, HalfTurn * 1.6f)->SetEase(Ease::OutBack);
        tweens.ShakeLocal(*_front, ShakeTime, ShakeStrength);
    });
}

void TilesOfFortuneTileView::WinAnimation() {
    Engine().tweens->PunchScale(*_front, {0.22f, 0.22f}, 0.9f, 4)->SetDelay(2 * HalfTurn)->SetLoops(3);
}

void TilesOfFortuneTileView::SetMissed() { Engine().tweens->Fade(*_group, MissedAlpha, FadeTime); }

void TilesOfFortuneTileSetPayout::PlayAnimation(bool isWon) {
    if (isWon)
        Engine().tweens->PunchScale(Object(), {0.12f, 0.12f}, 0.8f, 4);
    else
        Engine().tweens->Fade(*_group, MissedAlpha, FadeTime);
}

void TilesOfFortunePopupController::OnViewLoaded() {
    TilesOfFortunePopupView& view = *View();
    auto* feature = GetFeature<TilesOfFortuneFeature>();
    for (size_t i = 0; i < view._tileSetPayouts.size(); ++i) {
        _prizes.push_back(feature->GetRewardForType(static_cast<TilesOfFortuneRewardType>(i)));
        view._tileSetPayouts[i]->_reward->Show(_prizes[i]);
    }
    for (size_t i = 0; i < view._tiles.size(); ++i) {
        view._tiles[i]->Lay(nullptr, 1);
        Listen(view._tiles[i]->_button, [this, i] { OnTileClick(i); });
    }
    Listen(view._infoButton, [feature] { feature->ShowInfoPopup(); });
    Listen(view._inviteButton, [this] { GetFeature<InviteFriendsFeature>()->Invite(); });
    Listen(view._playButton, [this] {
        View()->_playButton->SetInteractable(false);
        GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::TilesOfFortunePlay,
                                                   WhileAlive([this] { Play(); }));
    });
    Listen(feature->OnStateUpdated, [this] { UpdateState(); });
    UpdateState();
    feature->CheckAndShowFirstTimeInfo();
}

void TilesOfFortunePopupController::UpdateState() {
    if (_game) return;
    TilesOfFortunePopupView& view = *View();
    auto* feature = GetFeature<TilesOfFortuneFeature>();
    const int64_t cooldown = feature->GetCooldownExpiresAtTime();
    view.SetState(static_cast<int>(cooldown > 0 ? TilesOfFortuneViewState::Cooldown
                                   : feature->Data().inviteAcceptedFreeGame
                                       ? TilesOfFortuneViewState::CanPlay
                                       : TilesOfFortuneViewState::Invite));
    view._waitingText->SetActive(feature->Data().invited);
    view._inviteText->SetActive(!feature->Data().invited);
    view._timer->StopTime();
    if (cooldown > 0) view._timer->SetTime(cooldown + 1, WhileAlive([this] { UpdateState(); }));
    feature->SetSeen();
}

/// The game is used up with its first tile, and not again by the end: another friend may have come by then.
void TilesOfFortunePopupController::Play() {
    TilesOfFortunePopupView& view = *View();
    auto* feature = GetFeature<TilesOfFortuneFeature>();
    GetFeature<HeldPriceFeature>()->Hold({}, [feature] { feature->ClaimFreeGame(); });
    _game.emplace(feature->TileSets(), view._tiles.size(), view.RequiredWinTiles, *view.Engine().random);
    for (size_t i = 0; i < _game->TilesCount(); ++i) {
        const auto type = static_cast<size_t>(_game->TypeOf(i));
        const float iconScale = 1 + 0.1f * static_cast<float>(type);  // the larger, the better
        view._tiles[i]->Lay(view._tileSetPayouts.at(type)->_icon->GetSprite(), iconScale);
        view.Engine().tweens->PunchScale(view._tiles[i]->Object(), {0.1f, 0.1f}, 0.3f, 2);
    }
    view.SetState(static_cast<int>(TilesOfFortuneViewState::Gameplay));
    view._closeButton->Object().SetActive(false);
}

void TilesOfFortunePopupController::OnClickedToClose() {
    if (!_game) BasePopupController::OnClickedToClose();
}

void TilesOfFortunePopupController::OnTileClick(size_t tile) {
    if (!_game || !_game->Flip(tile)) return;
    GetFeature<HeldPriceFeature>()->UseUp();
    View()->_tiles[tile]->FlipAnimation();
    PlaySound("sfx_flip");
    Vibrate(VibrationTarget::TofFlip);
    if (!_game->Winner()) return;
    GetFeature<TilesOfFortuneFeature>()->SetCompleted(*_game->Winner(), Prize());
    PlayWinAnimation();
}

void TilesOfFortunePopupController::PlayWinAnimation() {
    Vibrate(VibrationTarget::TofVictory);
    PlaySound("sfx_win");
    TilesOfFortunePopupView& view = *View();
    view._confetti->Play();
    const auto winner = *_game->Winner();
    for (size_t i = 0; i < view._tileSetPayouts.size(); ++i)
        view._tileSetPayouts[i]->PlayAnimation(i == static_cast<size_t>(winner));
    float delay = 0;
    for (size_t i = 0; i < _game->TilesCount(); ++i) {
        TilesOfFortuneTileView& tile = *view._tiles[i];
        if (_game->IsFlipped(i) && _game->TypeOf(i) == winner) {
            tile.WinAnimation();
            continue;
        }
        tile.SetMissed();
        if (_game->IsFlipped(i)) continue;
        tile.FlipAnimation(delay);
        delay += RevealStep;
    }
    view.Engine().tweens->DelayedCall(&view, view.WinAnimationToRewardPopupDelay,
                                      [this] { ShowRewardPopup(); });
}

void TilesOfFortunePopupController::ShowRewardPopup() {
    auto* feature = GetFeature<TilesOfFortuneFeature>();
    ShowNotice(*Factory()->ServicesForControllers(),
               {.view = "TilesOfFortuneRewardPopup",
                .reward = Prize(),
                .pay = [feature] { feature->ClaimPrize(); },
                .onClosed = WhileAlive([this, feature] {
                    feature->ClaimPrize();
                    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardTilesOfFortune);
                    View()->Close();
                }),
                .mode = PopupDisplayMode::OnTopShowPrevious,
                .isDismissible = false});
}

}  // namespace vantrel
