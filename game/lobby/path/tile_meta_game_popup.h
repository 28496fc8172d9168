#pragma once

#include "engine/ui/image.h"
#include "game/goods/rewards/base_reward_popup.h"
#include "game/lobby/path/tile_meta_game_config.h"

namespace vantrel {

/// A thing that a step of the path brings to light: it stands beside the path, and leaves for its place above
/// when the player has reached it.
class MetaGameRewardView : public BaseView {
public:
    /// `place` is beside the path, in the world.
    void Init(Vec2 place, bool isCollected);
    void Animate(float delay);

    float AnimTime() const { return _animTime; }

private:
    void SetCollected(bool isCollected);

    Ref<SceneObject> _targetPosition;
    Ref<Image> _picture;
    float _animTime = 0.7f;  ///< of its way

    BOOST_DESCRIBE_CLASS(MetaGameRewardView, (BaseView), (), (), (_targetPosition, _picture, _animTime))
};

class TileMetaGamePopupView : public BasePopupView {
public:
    Ref<SceneObject> _completedTitle;
    /// In seconds, once all stones lie: until a reward comes, or until the popup goes without one.
    float _showRewardPopupDelay = 1, _popupCloseDelay = 1.5f;

    /// Lays the stones of the last level, and calls back when all of them lie.
    void PlayProgressAnimation(const TileMetaGameProgress& progress, int tilesPerLevel,
                               std::function<void()> onComplete);

private:
    Vec2 PlaceAt(float share) const;

    Ref<SceneObject> _tilesContainer, _tileSource;  ///< the path, and a stone
    std::vector<Ref<MetaGameRewardView>> _rewardViews;
    float _animStartDelay = 0.7f, _tileFlyTime = 0.5f, _tileFlyDelay = 0.12f, _tileMidScale = 1.5f;

    BOOST_DESCRIBE_CLASS(TileMetaGamePopupView, (BasePopupView),
                         (_completedTitle, _showRewardPopupDelay, _popupCloseDelay), (),
                         (_tilesContainer, _tileSource, _rewardViews, _animStartDelay, _tileFlyTime,
                          _tileFlyDelay, _tileMidScale))
};

/// Shows the path, and goes by itself. A full one hands over its reward first.
class TileMetaGamePopupController : public BasePopupController<TileMetaGamePopupView> {
public:
    explicit TileMetaGamePopupController(int level) : _currentLevel(level) {
        DefaultAssetName = "TileMetaGamePopupView";
    }

protected:
    void OnViewLoaded() override;

private:
    void OnProgressAnimationComplete();

    const int _currentLevel;
};

class TileMetaGameRewardPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimButton, _claimDoubleRewardButton;
    Ref<PackageViewV2> _packageView;

    BOOST_DESCRIBE_CLASS(TileMetaGameRewardPopupView, (BasePopupView),
                         (_claimButton, _claimDoubleRewardButton, _packageView), (), ())
};

class TileMetaGameRewardPopupController : public BaseRewardPopupController<TileMetaGameRewardPopupView> {
public:
    TileMetaGameRewardPopupController() {
        DefaultAssetName = "TileMetaGameRewardPopup";
        ComesOnce = true;
    }

protected:
    Items Reward() const override;
    std::function<void()> Payment() override;
    std::string DoublingAd() const override;
    std::function<void()> Doubling() const override;
    /// Pays the present, which is the player's however the popup closes. Unseen, it waits for the next visit.
    void OnPreClose() override {
        if (ShownTimes() > 0) Payment()();
    }
};

}  // namespace vantrel
