#pragma once

#include <functional>

#include "engine/input/pointer_handler.h"
#include "engine/render/draw_groups.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/links.h"
#include "engine/ui/touch_area.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

constexpr float CellSize = 0.71f;  ///< of the board's grid, in units of the world
constexpr int OutRow = -12;        ///< below the board, where tiles lie that were taken out of the rack

/// The place in the order of drawing: what is drawn later has more. All tiles lie in front of the garden,
/// however low they are.
int64_t DrawOrderOf(const GameplayTileData& tile);

/// Finds the picture of an icon. None for a type without one.
using IconSource = std::function<const Sprite*(TileType)>;

/// A part that shows more of its tile than a variation: its length, its icons.
class SpecialTileItemView {
public:
    virtual ~SpecialTileItemView() = default;
    virtual void SetTile(const TilePtr& tile, const IconSource& icons) = 0;
};

/// A tile that can be seen and touched. Its data say what it is and where it stands in the game.
class TileItemView : public Component, public IPressHandler {
public:
    void Initialize(const TilePtr& data, const IconSource& icons);

    const TilePtr& Data() const { return _data; }
    /// Puts its face on another tile.
    void MoveTo(const TilePtr& data);
    const Sprite* Icon() const { return _iconImage->GetSprite(); }
    void SetIcon(const Sprite* icon) { _iconImage->SetSprite(icon); }
    void SetCustomBackground(const Sprite* face) { _background->SetSprite(face); }
    /// Called by a touch, which alone takes the tile; there is no waiting for the finger to leave.
    std::function<void(TileItemView&)> OnClick;

    /// Shows what its data say now. It lights up when it is uncovered.
    void ShowState();
    /// The place on the board, in the board's space, and the size there.
    Vec3 CalculatePositionOnGrid() const;
    static constexpr float BigTileScale = 2.1f;
    float ScaleOnBoard() const { return _data->IsBigTile() ? BigTileScale : 1; }
    /// Shows that it has weight: flat for a moment, then it springs back to this scale.
    void Land(float scale);
    /// Ends whatever moves it on the board, for somebody who moves it now.
    void HoldStill();
    /// How dark it is, from 0 to 1. Covered tiles are as dark as can be.
    float Shade() const { return _shade; }
    void SetShade(float shade);
    /// Makes it look as if it were covered, since it lies where nothing helps it any more.
    void SetSpent(bool isSpent);
    /// Whether a touch does something with it, or explains why it does not.
    bool IsClickable() const;

    /// The part that shows what is special about it: "FireTileView" for a kind, "FrozenTileEffect" for what
    /// lies on it. None for a plain tile, and after the part has gone.
    SceneObject* GetTileEffect(SpecialTileType kind) const;
    SceneObject* Look(SpecialTileEffect effect) const;
    /// Lets the looks fall off that its data no longer name.
    void ShedLooks();
    /// Shows one of the looks under "variations", and the number itself where the look has a place for it.
    static void SetVariation(SceneObject& look, int variation);

    Vec3 TargetPosition;     ///< its slot, in the rack's space
    bool TweenMove = false;  ///< it flies; nobody else may move it

    void OnPointerDown(const PointerEvent&) override {
        if (IsClickable() && OnClick) OnClick(*this);
    }

private:
    void AddLook(const std::string& name, int variation, const IconSource& icons);
    bool IsNamed(const SceneObject& look) const;

    Ref<SortingGroup> _sortingGroup;
    Ref<SpriteRenderer> _background, _iconImage, _cover;
    Ref<TouchArea> _collider;
    Color _unavailableTileColor, _unavailableStackedTileColor;  ///< of the cover; the second one in a pile
    TilePtr _data;
    std::vector<Ref<SceneObject>> _looks;
    /// The parts of the looks that lie over the cover, and can be larger than it, with their own colours.
    std::vector<std::pair<Ref<Drawable>, Color>> _overCover;
    float _shade = 0;
    bool _isCovered = false, _isSpent = false;

    BOOST_DESCRIBE_CLASS(TileItemView, (Component), (), (),
                         (_sortingGroup, _background, _iconImage, _cover, _collider, _unavailableTileColor,
                          _unavailableStackedTileColor))
};

}  // namespace vantrel
