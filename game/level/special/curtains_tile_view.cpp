#include "game/level/special/curtains_tile_view.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

constexpr float PieceHeight = 2 * CellSize;

}  // namespace

void CurtainsTileView::SetTile(const TilePtr& tile, const IconSource& icons) {
    _tile = tile;
    SetupCurtainIcons(icons);
}

void CurtainsTileView::SetupCurtainIcons(const IconSource& icons) {
    for (auto* parts : {&_pieces, &_curtainIcons}) {
        for (const auto& part : *parts) part->Destroy();
        parts->clear();
    }
    _curtain->SetActive(false);
    _icon->SetActive(false);
    const std::vector<TileType>& wanted = _tile->CurtainIconIndices;
    for (size_t i = 0; i < wanted.size(); ++i) {
        const float y = (static_cast<float>(wanted.size() - 1) / 2 - static_cast<float>(i)) * PieceHeight;
        const auto add = [&](const SceneObject& pattern) -> SceneObject& {
            SceneObject& part = pattern.Copy(&Object());
            part.SetLocalPosition({0, y, 0});
            part.SetActive(true);
            return part;
        };
        _pieces.push_back(add(*_curtain));
        SceneObject& icon = add(*_icon);
        _curtainIcons.push_back(icon);
        icon.Get<SpriteRenderer>()->SetSprite(icons(wanted[i]));
    }
}

void CurtainsTileView::RemoveTileType(TileType icon, std::function<void()> onComplete) {
    const std::vector<TileType>& icons = _tile->CurtainIconIndices;
    const size_t gone = static_cast<size_t>(std::ranges::find(icons, icon) - icons.begin());
    if (gone >= _curtainIcons.size()) return;
    _isTileAnimating = true;
    Tweens& tweens = *Engine().tweens;
    tweens.Scale(*_curtainIcons[gone], 0, _iconOutTime)->SetEase(Ease::InBack);
    const auto raise = [&](SceneObject& part) {
        const float y = part.LocalPosition().y + (_curtainIcons.size() > 1 ? PieceHeight : PieceHeight / 2);
        return tweens.MoveLocalY(part, y, _moveTime)->SetDelay(_iconOutTime)->SetEase(Ease::InOutSine);
    };
    for (size_t i = gone + 1; i < _curtainIcons.size(); ++i) raise(*_curtainIcons[i]);
    if (_curtainIcons.size() == 1) tweens.Scale(*_pieces[0], Vec2{1, 0}, _moveTime)->SetDelay(_iconOutTime);
    raise(*_pieces.back())->OnComplete([this, onComplete = std::move(onComplete)] {
        _isTileAnimating = false;
        onComplete();
    });
}

}  // namespace vantrel
