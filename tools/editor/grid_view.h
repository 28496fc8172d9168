#pragma once

#include <map>

#include "engine/input/pointer_handler.h"
#include "engine/ui/image.h"
#include "game/level/special/tile_pictures.h"
#include "tools/editor/level_document.h"

namespace vantrel {

/// The shown board as the game will show it, on a grid, and the mouse on it.
///
/// A click takes a tile or places one; the right button adds tiles to the selection and ends placing. A drag
/// moves tiles, or draws a rectangle around them where it begins beside all tiles. While ropes are being
/// tied, it draws a line between two of them.
class GridView : public Component, public IPressHandler, public IDragHandler {
public:
    void Initialize(LevelDocument& document, const TilePictures& pictures);
    /// Shows the board again, after the document has changed.
    void Refresh();

    bool IsConnecting = false;

    void OnUpdate() override;
    bool WantsButton(int) const override { return true; }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;

private:
    enum class Drag { None, Move, Select, Connect };
    struct ShownTile {
        Ref<TileItemView> view;
        std::string look;
    };
    /// The key of a tile: its id, and which one of its pile or its content it is.
    using TileKey = std::pair<int, int>;

    void CreateLines();
    void ShowTiles();
    void ShowGhost();
    void ShowNewTile(const TileData& ghost);
    void ShowMarks();
    void DrawLine(Image& line, Vec2 from, Vec2 to) const;
    Image& AddImage(SceneObject& parent, const char* sprite, Color color) const;

    Vec2i ScreenToGridPoint(Vec2 world) const;
    /// The middle of a tile, in the grid's own space.
    Vec2 CenterOf(const TileData& tile) const;

    LevelDocument* _document = nullptr;
    const TilePictures* _pictures = nullptr;
    Ref<SceneObject> _tiles, _ghost, _marks;
    Ref<Image> _rectangle, _line;
    std::map<TileKey, ShownTile> _shown;
    std::string _ghostLook;
    Drag _drag = Drag::None;
    Vec2 _pressedAt, _lastPointer;
    Vec2i _dragCell, _lastCell;  ///< where a drag has begun, and where it is

    BOOST_DESCRIBE_CLASS(GridView, (Component), (), (), ())
};

}  // namespace vantrel
