#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

class YinYangCollectView;

/// Yin and yang tiles, two of which make a symbol. They look like other tiles until a large symbol comes
/// together over their board and shows them; then it counts what is collected.
class YinYangController : public TileFamily {
public:
    explicit YinYangController(const PlayedBoard& field);

    void Initialize() override;
    bool IsBusy() const override { return _turn.IsAsked(); }

private:
    void PlayAppearAnimation();
    void PlaySpawnAnimation();
    void MoveAnimation();
    void ShowAnimation();
    void UpdateTileType(TileItemView& tile);
    /// Ends the opening, when nobody wants to see the rest.
    void SkipOpening();
    /// Gives the part of the tile that shows which half it is.
    SceneObject* ShowFace(const TilePtr& tile);
    void ShowFaces();
    void Collect(const TileItemView& matched);
    template <class F>
    auto WhileShown(F callback);

    std::vector<TilePtr> _yinYangTiles;
    Ref<YinYangCollectView> _view;  ///< goes with its board
    std::vector<Ref<SceneObject>> _seeds;
    int _pairs = 0;  ///< with those in bags and boxes
    int _collected = 0;
};

}  // namespace vantrel
