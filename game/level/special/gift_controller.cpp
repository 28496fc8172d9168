#include "game/level/special/gift_controller.h"

#include <algorithm>

#include "engine/base/random.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/debug/debug_features.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/special/gift_popups.h"
#include "game/level/special/gift_tile_view.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr float LeaveTime = 0.3f;

/// How long to wait after the last move: what it has set going may still uncover the gift.
float DelayAfter(const GameplayTileData& taken) {
    constexpr float defaultDelay = 0.5f, waterDelay = 1.5f, specialDelay = 3;
    if (taken.HasSpecialTileEffect(SpecialTileEffect::Water)) return waterDelay;
    return taken.IsPlain() ? defaultDelay : specialDelay;
}

}  // namespace

Items GenerateSurpriseSurpriseReward(const SurpriseSurprisGameContent& content, int level, Random& random) {
    if (content.tiers.empty()) return {};
    const auto reached = std::find_if(content.tiers.rbegin(), content.tiers.rend(),
                                      [level](const auto& tier) { return tier.minLevel <= level; });
    const auto& pool = (reached == content.tiers.rend() ? content.tiers.front() : *reached).rewardPool;
    const auto* drawn = DrawByWeight(pool, &SurpriseSurpriseReward::weight, random);
    return drawn ? FromGameContentItems(drawn->reward) : Items();
}

void GiftProgressView::Init(int movesRequired) {
    _maxMoves = std::max(movesRequired, 1);
    SetMovesLeft(movesRequired);
    for (const auto& step : _steps) step->Destroy();
    _steps.clear();
    _stepSource->SetActive(false);
    Object().SetLocalScale(1);  // it shrinks when it goes
    const SceneObject& bar = _progress->Object();
    const Box area = bar.Rect()->LocalBox();
    constexpr int mostShown = 10;  // more would lie too close together
    for (int i = 1; i < _maxMoves && _maxMoves <= mostShown; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(_maxMoves);
        const Vec2 place = bar.ToWorld({Lerp(area.min.x, area.max.x, share), area.Center().y});
        SceneObject& step = _stepSource->Copy(_stepSource->Parent());
        step.SetWorldPosition({place.x, place.y, 0});
        step.SetActive(true);
        _steps.push_back(step);
    }
}

void GiftProgressView::SetMovesLeft(int movesLeft) {
    movesLeft = std::max(movesLeft, 0);
    _counterText->SetText(std::to_string(movesLeft));
    Tweens& tweens = *Engine().tweens;
    tweens.KillTarget(*_progress);
    tweens.To(
        _progress.Get(), [this] { return _progress->FillAmount(); },
        [this](float amount) { _progress->SetFillAmount(amount); },
        static_cast<float>(movesLeft) / static_cast<float>(_maxMoves), _progressDuration);
}

void GiftProgressView::Show() {
    Engine().tweens->KillTarget(Object());
    Object().SetActive(true);
    Object().SetLocalScale(0);
    Engine().tweens->Scale(Object(), 1, LeaveTime)->SetEase(Ease::OutBack);
}

void GiftProgressView::Hide() {
    Engine().tweens->KillTarget(Object());
    Engine().tweens->Scale(Object(), 0, LeaveTime)->SetEase(Ease::InBack)->OnComplete([this] {
        Object().SetActive(false);
    });
}

GiftController::GiftController(const PlayedBoard& field)
    : TileFamily(field), _giftProgressView(*_field.board.Object().Parent()->GetBelow<GiftProgressView>()) {
    constexpr float keyDelay = 4;  // until it has opened its lock
    Listen(_field.board.OnItemFreed, [this](TileItemView& tile) {
        if (tile.Data()->SpecialTileType == SpecialTileType::Key) _failDelay = keyDelay;
        if (&tile == _giftTile.Get()) ClaimIfOpen();
    });
}

void GiftController::Prepare() {
    _giftProgressView->Object().SetActive(false);
    const auto& gameplay = Feature<GameplayFeature>();
    if (_field.board.CurrentIndex() == 0) {
        const int last = Feature<UserStateFeature>().Part<GiftRecord>().lastGiftClaimLevel;
        _isOffered = gameplay.Played().IsTest || last != gameplay.CurrentLevel();
    }
    if (_isOffered) return;
    for (const TilePtr& tile : std::vector<TilePtr>(Tiles().Tiles())) {
        if (tile->SpecialTileType != SpecialTileType::Gift) continue;
        ViewOf(tile).Object().SetActive(false);
        _field.board.RemoveTileItem(*tile);
    }
}

void GiftController::Initialize() {
    _giftTile = {};
    _failDelay = 0;
    _secondChanceGranted = _pendingRefillResult = false;
    _turn.End();
    for (const TilePtr& tile : Tiles().Tiles()) {
        if (tile->SpecialTileType == SpecialTileType::Gift) _giftTile = ViewOf(tile);
    }
    if (!_giftTile) return;
    _startMoves = _giftTile->Data()->SpecialTileVariation;
    _giftProgressView->Init(_startMoves);
    _giftProgressView->Show();
    _giftProgressView->OnClick = [family = Ref<GiftController>(*this)] {
        if (family && family->_field.isPlaying()) family->ShowPlace();
    };
    if (!Feature<DebugSkipAnimationFeature>().Skips(DebugSkip::SkipGameplayAnimations)) ShowPlace();
    auto& gameplay = Feature<GameplayFeature>();
    if (gameplay.Played().IsTest) return;
    auto& user = Feature<UserStateFeature>();
    user.UserStateData()->Part<GiftRecord>().lastGiftClaimLevel = gameplay.CurrentLevel();
    user.SaveUserData();
}

void GiftController::ShowPlace() {
    if (!_giftTile) return;
    PlayIntroAnim(*_giftTile, [this] {
        Vibrate(VibrationTarget::GiftLand);
        ClaimIfOpen();  // something may have uncovered it meanwhile
    });
}

void GiftController::OnTaken(const Move& move) {
    if (!_giftTile || _pendingRefillResult) return;
    int& left = _giftTile->Data()->SpecialTileVariation;
    _giftProgressView->SetMovesLeft(--left);
    if (left != 0) return;
    const float delay = std::max(std::exchange(_failDelay, 0.0f), DelayAfter(move.tile));
    Animations().DelayedCall(_giftTile.Get(), delay, [family = Ref<GiftController>(*this)] {
        if (family) family->Fail();
    });
}

void GiftController::ClaimIfOpen() {
    if (_giftTile && _giftTile->Data()->State == TileItemState::Exposed && !_pendingRefillResult &&
        !_turn.IsAsked())
        Claim();
}

/// The gift stays on the board until the player has seen what is in it, so that the next one waits for that.
void GiftController::Claim() {
    constexpr float size = 2.2f;
    constexpr int front = 2000;  // over the rack and everything in it
    TileItemView& gift = *std::exchange(_giftTile, {});
    gift.TweenMove = true;
    _giftProgressView->Hide();
    if (Feature<GameplayFeature>().Played().IsTest) return Dismiss({gift.Data()}, 0);
    const Items reward = GenerateReward(gift);
    PlaySound("sfx_star");
    SceneObject& object = gift.Object();
    const auto& motion = MotionOf<GiftTileView>(gift.GetTileEffect(SpecialTileType::Gift));
    object.Get<SortingGroup>()->SetSorting(SortingLayer::Default, front);
    object.Get<TouchArea>()->SetTakesTouches(false);  // it flies over tiles that the player wants
    Animations().Scale(object, size, motion._jumpMoveDuration)->SetEase(Ease::OutBack);
    Animations()
        .JumpLocal(object, _field.board.CurrentGround().ToLocal({0, 0}), motion._jumpHeight,
                   motion._jumpMoveDuration)
        ->OnComplete(Later(gift, [this, reward](TileItemView& open) {
            BoardView& board = _field.board;
            const bool isLastBoard = board.IsOnLastBoard();
            auto popup =
                Service<ControllerFactory>().Create<GiftTileClaimPopupController>(_startMoves, reward);
            popup->Closed = Later(open, [this, isLastBoard](TileItemView& empty) {
                isLastBoard ? empty.Object().SetActive(false) : Dismiss({empty.Data()}, 0);
            });
            Offer(std::move(popup));
            if (isLastBoard) board.LetGo({open.Data()});  // a win is saved before anybody can quit
        }));
}

void GiftController::Offer(std::shared_ptr<PopupControllerCore> popup) {
    Feature<GameplayFeature>().ShowUntilNextPlay(std::move(popup), PopupDisplayMode::Regular,
                                                 {.CloseOnBlockerClick = false});
}

Items GiftController::GenerateReward(const TileItemView& gift) const {
    const auto* content = Feature<GameContentFeature>().Settings(&GiftSettings::surpriseSurprise);
    Random& random = *gift.Engine().random;
    Items reward;
    if (content)
        reward = GenerateSurpriseSurpriseReward(*content, Feature<GameplayFeature>().CurrentLevel(), random);
    if (!reward.Any())
        reward = gift.GetTileEffect(SpecialTileType::Gift)->Get<GiftTileView>()->GenerateReward(random);
    auto& user = Feature<UserStateFeature>();
    user.SaveTogether([&] { user.AddPendingGrant(Grant, reward); });
    return reward;
}

/// Offers a second chance once all tiles are at rest, since one on its way may still uncover the gift. While
/// the play is stopped, the offer waits until the player goes on.
void GiftController::Fail() {
    _field.whenAtRest([this] {
        if (!_giftTile || _giftTile->Data()->SpecialTileVariation > 0) return;  // the next one has its moves
        _field.isPlaying() ? OfferSecondChance() : Fail();
    });
}

void GiftController::OfferSecondChance() {
    if (std::exchange(_secondChanceGranted, true) || !Feature<AdsFeature>().Offers().active)
        return OnSecondChanceComplete(false);
    _pendingRefillResult = true;
    Offer(Service<ControllerFactory>().Create<GiftTileRefillPopupController>(
        [family = Ref<TileFamily>(*this), this](bool refill) {
            if (family) OnSecondChanceComplete(refill);
        }));
}

void GiftController::OnSecondChanceComplete(bool refill) {
    _pendingRefillResult = false;
    if (!_giftTile) return;
    if (refill) {
        _giftTile->Data()->SpecialTileVariation = _startMoves;
        _giftProgressView->SetMovesLeft(_startMoves);
        return ClaimIfOpen();  // something may have uncovered it meanwhile
    }
    _giftProgressView->Hide();
    TileItemView& gift = *std::exchange(_giftTile, {});
    Animations().Scale(gift.Object(), 0, LeaveTime)->SetEase(Ease::InBack);
    Dismiss({gift.Data()}, LeaveTime);
    TrackEvent(BIAnalyticsEvent::surprise_challenge, EventCategory::failed,
               {{"number_of_taps", _startMoves}});
}

}  // namespace vantrel
