#pragma once

#include <functional>
#include <span>

#include "engine/animation/ease.h"
#include "engine/base/event.h"
#include "game/level/match/rack.h"
#include "game/level/play/one_shot_animation_view.h"
#include "game/level/play/tile_item_view.h"
#include "game/level/screen/play_look.h"

namespace vantrel {

class BoardView;

/// The rack on the screen: tiles fly into their slots, three alike gather and burst, as do the halves of a
/// symbol, and the others close ranks.
class MatchController : public Component {
public:
    /// Raised when a tile rests in the rack, or is back on the board.
    Event<TileItemView&> OnItemMoveComplete;
    /// Raised with one of the tiles that match, before they burst.
    Event<TileItemView&> OnItemsMatched;
    Event<> OnItemsDestroyed;
    /// Raised in each frame, when all that match have found each other.
    Event<> OnUpdated;

    void InitializeView(BoardView& board) { _boardView = board; }
    /// Sets the look for the level that begins. The rack is not seen before the first one.
    void SetLook(const PlayLook& look);
    EffectsView& Effects() const { return *_effectsContainer; }
    /// Empties the rack for a new board. The tiles' views belong to the board.
    void Prepare(int slotsCount);
    void AddTile(TileItemView& tile);
    /// Puts a tile back that lay here before the player left.
    void AddTileInstantly(TileItemView& tile);
    /// Flies a tile back to the board. It keeps its slot until it has got there.
    void ReturnTile(TileItemView& tile, Vec3 worldPlace, std::function<void()> onArrived);
    /// Lets the tiles see, one after the other, that there is no way on.
    void ShowLoss();
    /// Goes on after a loss that was bought off.
    void ContinuePlay();
    /// Lets the rack hop for a level that is won, and petals rise from it over the whole garden.
    void Celebrate();
    /// Empties the rack.
    void DestroyTiles();
    /// Marks the slots from this one on as locked, and no others.
    void AddLockedTiles(int slotsCount);

    /// The place of a slot, in the rack's space.
    static Vec3 GetTilePosition(size_t index);
    /// Where the next tile will lie, in the world.
    Vec3 FreePlace() const;

    const Rack& Rules() const { return _rack; }
    Rack& Rules() { return _rack; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    /// Gives a tile's view to the rack, where the tile has this index now.
    void TakeOver(TileItemView& tile, size_t index);
    void MoveTileToMatchBoard(TileItemView& tile);
    /// Takes note that a tile has reached its slot, in whatever way.
    void Arrive(TileItemView& tile);
    void UpdateTilesPosition();
    void Shake(float seconds, float strength);
    /// Lets tiles that match meet where `place` is, in the rack's space.
    void PlayMatch(std::span<const TilePtr> tiles, Vec3 place);
    void PlayBurst(const TileItemView& tile, Vec3 place, int matchesInARow);
    TileItemView& ViewOf(const GameplayTileData& tile) const;

    Ref<SceneObject> _tilesContainer;
    Ref<SceneObject> _lockedTileItem;
    std::vector<Ref<SceneObject>> _lockedTiles;
    Ref<SpriteRenderer> _bar;
    Ref<EffectsView> _effectsContainer;
    std::vector<Ref<OneShotAnimationView>> _tileFlyTrailEffects;  ///< each tile drags one, by chance
    Ref<const PlayLook> _look;
    Ref<BoardView> _boardView;
    float _barFadeInDelay = 0.5f, _barFadeInDuration = 0.2f;  ///< when the first level begins
    // How a tile flies into the rack, which shakes when it lands:
    float _tileTweenSpeed = 30;      ///< in board units a second
    float _distanceEffect = 0.5f;    ///< added to each way, so that a short one takes time, too
    float _tileScaleAmount = 1.22f;  ///< half-way
    float _boardHitDuration = 0.12f, _boardHitStrength = 0.05f;
    // How three alike meet over the middle one, and the rack shakes again:
    float _matchThreeAnimationTime = 0.2f;  ///< twice as long for the last ones of a board
    Vec2 _matchThreeUpScale{1.12f, 1.12f}, _matchThreeDownScale{0.01f, 0.01f};
    float _lastMatchJumpPower = 1;
    Ease _lastMatchEase = Ease::OutQuad;
    float _matchVerticalOffset = 1.7f;  ///< over the rack, where tiles are cut
    float _yinYangMatchTime = 0.2f;
    float _boardMatchDuration = 0.12f, _boardMatchStrength = 0.05f;
    Rack _rack;
    Vec3 _restPosition;
    bool _isGameStarted = false;
    int _matchesInARow = 0;
    double _lastMatchTime = 0;

    BOOST_DESCRIBE_CLASS(MatchController, (Component), (), (),
                         (_tilesContainer, _lockedTileItem, _bar, _effectsContainer, _tileFlyTrailEffects,
                          _barFadeInDelay, _barFadeInDuration, _tileTweenSpeed, _distanceEffect,
                          _tileScaleAmount, _boardHitDuration, _boardHitStrength, _matchThreeAnimationTime,
                          _matchThreeUpScale, _matchThreeDownScale, _lastMatchJumpPower, _lastMatchEase,
                          _matchVerticalOffset, _yinYangMatchTime, _boardMatchDuration, _boardMatchStrength))
};

}  // namespace vantrel
