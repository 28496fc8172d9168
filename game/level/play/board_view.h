#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/animation/ease.h"
#include "framework/platform/sound_player.h"
#include "game/level/deal/tile_icons.h"
#include "game/level/levels/tile_board.h"
#include "game/level/play/board_fit.h"
#include "game/level/play/shuffle_motion.h"
#include "game/level/play/tile_item_view.h"

namespace vantrel {

/// How the tiles of a board come down: one after the other, the lowest first.
struct FallingTilesAnimationConfig {
    Vec3 _positionDelta{0, 17, 0};  ///< where a tile starts, seen from its place
    float _delay = 0.1f, _duration = 0.42f;
    float _tileInterval = 0.02f;  ///< from one to the next; large boards take less, so that nobody waits
    Ease _easy = Ease::InQuad;
};
BOOST_DESCRIBE_STRUCT(FallingTilesAnimationConfig, (),
                      (_positionDelta, _delay, _duration, _tileInterval, _easy))

/// The boards of a level on the screen, of which one is played. The next one slides in when it is done.
class BoardView : public Component {
public:
    std::function<void(TileItemView&)> OnItemClick;
    /// Raised when a tile lies open, or what held it has gone.
    Event<TileItemView&> OnItemFreed;
    /// Raised when tiles have left the board, or a bag on it, without a move of the player. What now lies
    /// open does.
    Event<const std::vector<TilePtr>&> OnItemsLeft;
    /// Raised when something about its tiles has changed without a move: some have left, or are free, or show
    /// another face.
    Event<> OnChanged;

    /// Boards lie below this height and above the rack, with a row between them for tiles that come out of
    /// it.
    void SetRoom(float top, float rack);
    /// `scale` is for a phone; a wider window may show them larger. `arrange` may change how the tiles of
    /// each board lie before anybody sees them.
    void BuildLevelBoards(const GameplayLevel& level, const GameplayTileIconsConfig& icons, float scale = 1,
                          const std::function<void(size_t index, TileBoard&)>& arrange = {});
    void RemoveAllBoards();
    /// Does the same, but lets the player see them go.
    void SinkAllBoards();
    /// Sets the face of the tiles that are made from now on; none for the usual one.
    void SetTileFace(const Sprite* face) { _tileFace = face; }
    /// Makes a tile that was not dealt. It belongs to the current board, but does not lie on it yet.
    TileItemView& CreateTileItem(const TilePtr& tile);
    const Sprite* GetImageForTileType(TileType type) const;
    IconSource Icons() const {
        return [this](TileType type) { return GetImageForTileType(type); };
    }

    size_t BoardsCount() const { return _boards.size(); }
    size_t CurrentIndex() const { return _currentBoardIndex; }
    bool IsOnLastBoard() const { return _currentBoardIndex + 1 == _boards.size(); }
    /// The board that is played. While the next one slides in, it is still the one that leaves.
    TileBoard& Current() { return BoardAt(_currentBoardIndex); }
    TileBoard& BoardAt(size_t index) { return *_boards[index].tiles; }
    /// What belongs to a board, comes with it and leaves with it.
    SceneObject& ContainerOf(size_t index) { return *_boards[index].container; }
    SceneObject& CurrentContainer() { return ContainerOf(_currentBoardIndex); }
    /// The object on which the current board's tiles lie. Where there is room, it is larger than the rest of
    /// the screen.
    SceneObject& CurrentGround() { return *_boards[_currentBoardIndex].ground; }
    TileItemView& ViewOf(const GameplayTileData& tile) { return *_views.at(&tile); }
    /// Where a tile belongs on the current ground, also in the row below the board.
    Vec3 PlaceOf(const TileItemView& tile);

    /// Lets all tiles of the current board fall into place, the lowest first, and calls back when the last
    /// one lies.
    void PlayFallingTiles(std::function<void()> onComplete);
    /// Lets something else fall to a place in the world, as the first of the tiles.
    void LetFall(SceneObject& object, Vec2 place, std::function<void()> onLanded);
    /// Lets tiles be heard that come down one after the other, from the first to the last.
    void PlayPatter(float delay, float seconds);
    void SwitchBoard(size_t index, std::function<void()> onComplete);

    /// Shows a board at once, before anybody has seen another one.
    void ShowBoardView(size_t index);

    /// Lets a tile go or come back. Whatever lay under it can be taken from the next moment on.
    void RemoveTileItem(const GameplayTileData& tile);
    void AddTileItem(const TilePtr& tile, bool useLayerFromTile);
    /// Lets these tiles leave by themselves, all at once, and everybody hears of it. None when only a bag has
    /// lost some.
    void LetGo(const std::vector<TilePtr>& tiles);
    /// Gives the first tile the face of the first one before it, and so on: its view comes along.
    void MoveFaces(const std::vector<TilePtr>& tiles, const std::vector<TilePtr>& before);
    /// Whether a finger gets at a tile: no other one is touched in its place, and its carrier shows it.
    bool IsWithinReach(const GameplayTileData& tile);
    void ShowAll();
    /// The object below which a tile's view belongs: what is carried is seen only within what carries it.
    SceneObject& HomeOf(const GameplayTileData& tile);
    /// Tells that ice or a chain, or whatever else its data no longer name, has gone from an open tile.
    void TellFreed(TileItemView& tile);

    const ShuffleAnimationConfig& ShuffleAnimation() const { return _shuffleAnimationConfig; }

    void OnLayout() override;
    void OnDestroy() override { RemoveAllBoards(); }

private:
    struct Board {
        std::unique_ptr<TileBoard> tiles;
        Ref<SceneObject> container, ground;
        Subscription changes;
        std::vector<std::pair<TilePtr, Ref<SceneObject>>> windows;  ///< of belts and escalators
        Box area;                                                   ///< of the ground, that has tiles
        BoardFit fit = {};                                          ///< of the ground, as it is shown now
    };

    /// The lowest first, and those on one rope right after each other.
    std::vector<TileItemView*> TilesAsTheyFall();
    TileItemView& CreateTileItem(const TilePtr& tile, SceneObject& home);
    SceneObject& CreateWindow(const GameplayTileData& carrier, SceneObject& ground);
    static SceneObject& HomeOf(const GameplayTileData& tile, const Board& board);

    Ref<AudioSourcePlayer> _audioSourcePlayer;
    FallingTilesAnimationConfig _fallingTilesAnimationConfig;
    ShuffleAnimationConfig _shuffleAnimationConfig;
    const GameplayTileIconsConfig* _icons = nullptr;
    const Sprite* _tileFace = nullptr;
    std::vector<Board> _boards;
    std::unordered_map<const GameplayTileData*, Ref<TileItemView>> _views;
    size_t _currentBoardIndex = 0;
    float _top = 0, _scale = 1;

    BOOST_DESCRIBE_CLASS(BoardView, (Component), (), (),
                         (_audioSourcePlayer, _fallingTilesAnimationConfig, _shuffleAnimationConfig))
};

}  // namespace vantrel
