#pragma once

#include "engine/animation/tweens.h"
#include "engine/base/event.h"
#include "engine/base/listener.h"
#include "engine/scene/scene.h"
#include "framework/core/feature_resolver.h"
#include "framework/platform/feedback.h"
#include "framework/stage/stage_service.h"
#include "game/level/play/board_view.h"
#include "game/level/play/match_controller.h"
#include "game/level/play/special_tiles.h"

namespace vantrel {

/// What the families have in common: the board they play on, and ways to make things move and sound.
class TileFamily : public SpecialTiles, public Tracked, public Listener {
public:
    explicit TileFamily(const PlayedBoard& field) : _field(field) {}

    bool IsAtWork() const override { return !_work.expired(); }

protected:
    TileBoard& Tiles() const { return _field.board.Current(); }
    TileItemView& ViewOf(const TilePtr& tile) const { return _field.board.ViewOf(*tile); }
    Tweens& Animations() const { return *_field.board.Engine().tweens; }
    template <class T>
    T& Feature() const {
        return *Service<FeatureResolver>().template Resolve<T>();
    }
    template <class T>
    T& Service() const {
        return *_field.services.Resolve<T>();
    }

    /// Keeps the family at work for as long as somebody has what this gives. A callback that holds it lets go
    /// of it in any case: after its call, or when nobody will call it any more.
    std::shared_ptr<const void> Work();
    /// Wraps what happens to a tile later: it comes to nothing when the tile or the whole play, and with it
    /// this family, has gone by then.
    template <class F>
    auto Later(TileItemView& tile, F callback) {
        return [family = Ref<TileFamily>(*this), tile = Ref(tile), callback = std::move(callback),
                work = Work()] {
            if (family && tile) callback(*tile);
        };
    }
    /// What a look says of its own motion, or the usual when it says nothing.
    template <class TView>
    static const TView& MotionOf(const SceneObject* look) {
        static const TView usual;
        const TView* own = look ? look->Get<TView>() : nullptr;
        return own ? *own : usual;
    }
    /// Shows what the view file of this name draws, on the board that is played. It leaves with it.
    SceneObject* CreateOnBoard(std::string_view view) const;
    /// Lets something leap over the board to a place in the world, where it vanishes.
    void FlyAcross(SceneObject& object, Vec2 target, float height, float seconds, Ease ease,
                   std::function<void()> onLanded);
    /// Lets one of three tools that have matched fly from its tile to where it strikes.
    void PlayHammerAnimation(TileItemView& matched, Vec3 target, std::function<void()> onHit);
    /// Lets nobody take a tile that is only just coming: a finger still means what was there before.
    void KeepFromTouch(TileItemView& tile, float seconds);
    /// Takes tiles off the board after so many seconds, all at once, so that whatever lies below opens
    /// together.
    void Dismiss(const std::vector<TilePtr>& tiles, float delay);
    /// Lets a tile that lies below others rise over them for a moment and slip back, when it has the player's
    /// eyes. A tap brings it back at once.
    void PlayIntroAnim(TileItemView& tile, std::function<void()> onLanded);
    /// Takes ice or a chain off a tile.
    void RemoveTileEffect(TileItemView& tile, SpecialTileEffect effect);

    static constexpr int StrikeOrder = 2000;  ///< over the rack and everything in it

    PlayedBoard _field;
    StageTurn _turn;  ///< for what it has to show

private:
    void Rise(TileItemView& tile, const std::function<void()>& onLanded);

    Sequence::Ptr _rising;
    std::weak_ptr<const void> _work;
};

}  // namespace vantrel
