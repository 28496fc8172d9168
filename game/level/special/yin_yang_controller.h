#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

class FTUEFeature;
class YinYangCollectView;

/// Yin and yang tiles, two of which make a symbol. They look like other tiles until a large symbol comes
/// together over their board and shows them; then it counts what is collected.
class YinYangController : public TileFamily {
public:
    YinYangController(const PlayedBoard& field, FTUEFeature& guide);

    void Initialize() override;
    bool IsBusy() const override { return _isOpening; }

private:
    void PlayAppearAnimation();
    void PlaySpawnAnimation();
    void MoveAnimation();
    void ShowCounter();
    void Reveal(TileItemView& tile);
    void Collect(const TileItemView& matched);
    template <class F>
    auto WhileShown(F callback);

    FTUEFeature& _guide;
    std::vector<TilePtr> _yinYangTiles;
    Ref<YinYangCollectView> _view;  ///< goes with its board
    bool _isOpening = false;
    int _collected = 0;
};

}  // namespace vantrel
