#include "game/level/special/yin_yang_controller.h"

#include <algorithm>

#include "framework/overlays/tooltip_service.h"
#include "framework/ui/localized_text.h"
#include "game/ground/debug/debug_features.h"
#include "game/level/special/yin_yang_collect_view.h"

namespace vantrel {

namespace {

constexpr float MoveInWay = 10, MeetTime = 0.3f;
constexpr float MeetDelay = 0.2f, SymbolFlightTime = 0.5f;

}  // namespace

YinYangController::YinYangController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.rack.OnItemsMatched, [this](TileItemView& matched) {
        if (matched.Data()->IsYinYangTile() && _view) Collect(matched);
    });
}

template <class F>
auto YinYangController::WhileShown(F callback) {
    return [family = Ref<YinYangController>(*this), view = _view, callback = std::move(callback)] {
        if (family && view) callback();
    };
}

void YinYangController::Initialize() {
    _turn.End();
    _collected = 0;
    _yinYangTiles = Tiles().Tiles();
    std::erase_if(_yinYangTiles, [](const TilePtr& tile) { return !tile->IsYinYangTile(); });
    _pairs = CountTiles(Tiles().Tiles(), SpecialTileType::Yin);
    if (_pairs == 0) return;
    for (const TilePtr& tile : Tiles().Tiles()) {
        for (const TilePtr& held : tile->GoodyBagTileDatas) {
            if (held->IsYinYangTile()) ShowFace(held);  // nobody sees it turn
        }
    }
    _view = *CreateOnBoard("YinYangCollectView")->Get<YinYangCollectView>();
    _view->OnClick = [&tooltips = Service<TooltipService>(), counter = _view->_counter] {
        tooltips.ShowTooltip(Localized("Match a dark half with a light one to collect a symbol."), *counter);
    };
    for (const auto& part :
         {_view->_blackPart, _view->_whitePart, _view->_yinYangFull, _view->_yinYangPrefab, _view->_counter})
        part->SetActive(false);
    if (Feature<DebugSkipAnimationFeature>().Skips(DebugSkip::SkipGameplayAnimations)) {
        ShowFaces();
        return ShowAnimation();
    }
    _turn.Ask(Service<StageService>(), StageRole::Show, WhileShown([this] { PlayAppearAnimation(); }),
              WhileShown([this] { SkipOpening(); }));
}

SceneObject* YinYangController::ShowFace(const TilePtr& tile) {
    tile->TileType = 0;  // its icon is gone, and matches nothing any more
    SceneObject* look = ViewOf(tile).GetTileEffect(tile->SpecialTileType);
    if (look) look->SetActive(true);
    return look;
}

void YinYangController::ShowFaces() {
    for (const TilePtr& tile : _yinYangTiles) ShowFace(tile);
}

void YinYangController::SkipOpening() {
    for (const auto& part : {_view->_whitePart, _view->_blackPart, _view->_yinYangFull}) {
        Animations().KillTarget(*part);
        part->SetActive(false);
    }
    for (const auto& seed : std::exchange(_seeds, {})) {
        if (seed) seed->Destroy();
    }
    Animations().KillTarget(*_view);
    PlaySound("sfx_flip");
    ShowFaces();
    ShowAnimation();
}

/// The halves roll in from the sides and join.
void YinYangController::PlayAppearAnimation() {
    PlaySound("sfx_symbols_" + std::to_string(std::clamp(_pairs / 3, 1, 3)));
    for (const auto& [half, side] : {std::pair(_view->_whitePart, -1.0f), {_view->_blackPart, 1.0f}}) {
        half->SetActive(true);
        half->SetLocalPosition({side * MoveInWay, 0, 0});
        Animations().MoveLocal(*half, {}, _view->_moveInTime)->SetEase(Ease::OutCubic);
        Animations().RotateBy(*half, side * -360, _view->_moveInTime)->SetEase(Ease::OutCubic);
    }
    Animations().DelayedCall(_view.Get(), _view->_moveInTime, WhileShown([this] {
                                 Vibrate(VibrationTarget::YinYangStartMeet);
                                 PlaySound("sfx_reveal");
                                 _view->_whitePart->SetActive(false);
                                 _view->_blackPart->SetActive(false);
                                 _view->_yinYangFull->SetActive(true);
                                 Animations().PunchScale(*_view->_yinYangFull, {0.16f, 0.16f}, MeetTime, 3);
                                 PlaySpawnAnimation();
                             }));
}

/// A small symbol jumps onto each tile and turns it.
void YinYangController::PlaySpawnAnimation() {
    float delay = MeetTime / 2;
    _seeds.clear();
    const int count = static_cast<int>(_yinYangTiles.size());
    for (int i = 0; i < count; ++i) {
        const TilePtr& tile = _yinYangTiles[static_cast<size_t>(i)];
        SceneObject& seed = _view->_yinYangPrefab->Copy(&_view->Object());
        _seeds.emplace_back(seed);
        const Vec2 place = _view->Object().ToLocal(ViewOf(tile).Object().WorldPosition().XY());
        seed.SetLocalScale(0.3f);
        Animations().DelayedCall(&seed, delay, [&seed] { seed.SetActive(true); });
        Animations().Scale(seed, 1, _view->_jumpTime)->SetDelay(delay);
        Animations()
            .JumpLocal(seed, {place.x, place.y, 0}, _view->_jumpHeight, _view->_jumpTime)
            ->SetDelay(delay)
            ->OnComplete([&seed, reveal = Later(ViewOf(tile), [this, i, count](TileItemView& view) {
                                     // Two tiles have one sound, so quickly do they turn.
                                     const auto sounds = [](int tiles) { return (tiles + 1) / 2; };
                                     PlayCount("sfx_flip", sounds(i), sounds(i + 1), sounds(count));
                                     UpdateTileType(view);
                                 })] {
                seed.Destroy();
                reveal();
            });
        delay += _view->_spawnDelay;
    }
    Animations().DelayedCall(_view.Get(), delay + _view->_jumpTime, WhileShown([this] { MoveAnimation(); }));
}

void YinYangController::UpdateTileType(TileItemView& tile) {
    Vibrate(VibrationTarget::YinYangStart);
    if (SceneObject* look = ShowFace(tile.Data())) Animations().PunchScale(*look, {0.2f, 0.2f}, MeetTime, 3);
    _view->_fxSpawnTileHit->Object().SetWorldPosition(tile.Object().WorldPosition());
    _view->_fxSpawnTileHit->Play();
}

/// The large symbol becomes the one beside the number.
void YinYangController::MoveAnimation() {
    SceneObject& full = *_view->_yinYangFull;
    const float scale = 0.3f;
    Animations().Scale(full, scale, _view->_moveOutTime)->SetEase(Ease::InOutSine);
    Animations()
        .Move(full, _view->_imgYinYang->WorldPosition(), _view->_moveOutTime)
        ->SetEase(Ease::InOutSine)
        ->OnComplete(WhileShown([this] {
            _view->_yinYangFull->SetActive(false);
            ShowAnimation();
        }));
}

void YinYangController::ShowAnimation() {
    _turn.End();
    SceneObject& counter = *_view->_counter;
    _view->UpdateYinYangAmount(0, _pairs);
    counter.SetActive(true);
    counter.SetLocalScale({0.35f, 1});
    Animations().Scale(counter, 1, _view->_animTime)->SetEase(Ease::OutBack);
}

/// A symbol rises where the halves have met, and flies to the others.
void YinYangController::Collect(const TileItemView& matched) {
    SceneObject& symbol = _view->_yinYangPrefab->Copy(&_view->Object());
    const Vec2 place = matched.Object().WorldPosition().XY() + Vec2{-0.7f, 1};
    symbol.SetWorldPosition({place.x, place.y, 0});
    symbol.SetLocalScale(0);
    symbol.SetActive(true);
    Vibrate(VibrationTarget::YinYangConnect);
    const auto sequence = Animations().NewSequence(&symbol);
    sequence->Append(
        Animations().Scale(symbol, 1.7f, SymbolFlightTime / 2)->SetEase(Ease::OutBack)->SetDelay(MeetDelay));
    sequence->Append(Animations()
                         .Move(symbol, _view->_imgYinYang->WorldPosition(), SymbolFlightTime)
                         ->SetEase(Ease::InOutSine));
    sequence->Join(Animations().Scale(symbol, 1, SymbolFlightTime));
    const auto count = WhileShown([this, &symbol] {
        symbol.Destroy();
        Vibrate(VibrationTarget::YinYangCollect);
        PlaySound("sfx_star");
        _view->UpdateYinYangAmount(++_collected, _pairs);
        Animations().PunchScale(*_view->_imgYinYang, {0.3f, 0.3f}, 0.3f, 2)->OnComplete([work = Work()] {});
    });
    sequence->OnComplete([count, work = Work()] { count(); });
}

}  // namespace vantrel
