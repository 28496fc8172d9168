#pragma once

#include <functional>
#include <vector>

#include "game/level/play/tile_item_view.h"

namespace vantrel {

/// A curtain, several tiles long. Each length of cloth shows an icon that it wants to see matched.
class CurtainsTileView : public Component, public SpecialTileItemView {
public:
    void SetTile(const TilePtr& tile, const IconSource& icons) override;

    /// Lets the icon pop and the lowest length go up. Its tile's data change when it calls back.
    void RemoveTileType(TileType icon, std::function<void()> onComplete);
    /// Shows the curtain as its tile's data say.
    void SetupCurtainIcons(const IconSource& icons);
    bool IsRolling() const { return _isTileAnimating; }

private:
    Ref<SceneObject> _curtain, _icon;
    float _iconOutTime = 0.3f;  ///< in seconds, until an icon has popped and the cloth goes up
    float _moveTime = 0.35f;    ///< in which it does so
    std::vector<Ref<SceneObject>> _pieces, _curtainIcons;
    TilePtr _tile;
    bool _isTileAnimating = false;

    BOOST_DESCRIBE_CLASS(CurtainsTileView, (Component), (), (), (_curtain, _icon, _iconOutTime, _moveTime))
};

}  // namespace vantrel
