#pragma once

#include <optional>

#include "engine/render/draw_groups.h"
#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/pastimes/fortune/tiles_of_fortune_game.h"

namespace vantrel {

class TilesOfFortuneTileView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<SceneObject> _front, _back;
    Ref<Image> _icon;
    Ref<CanvasGroup> _group;

    void Lay(const Sprite* icon, float iconScale);
    void FlipAnimation(float delay = 0);
    void WinAnimation();
    void SetMissed();

    BOOST_DESCRIBE_CLASS(TilesOfFortuneTileView, (BaseView), (_button, _front, _back, _icon, _group), (), ())
};

/// Says what three of a kind bring.
class TilesOfFortuneTileSetPayout : public BaseView {
public:
    Ref<Image> _icon;
    Ref<PackageViewV2> _reward;
    Ref<CanvasGroup> _group;

    void PlayAnimation(bool isWon);

    BOOST_DESCRIBE_CLASS(TilesOfFortuneTileSetPayout, (BaseView), (_icon, _reward, _group), (), ())
};

enum class TilesOfFortuneViewState { Gameplay = 0, CanPlay = 1, Cooldown = 2, Invite = 3 };

class TilesOfFortunePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _infoButton, _inviteButton, _playButton;
    Ref<TimerTextMesh> _timer;
    std::vector<Ref<TilesOfFortuneTileSetPayout>> _tileSetPayouts;  ///< in the order of their types
    std::vector<Ref<TilesOfFortuneTileView>> _tiles;
    Ref<SceneObject> _inviteText, _waitingText;
    Ref<ParticleSystem> _confetti;
    float WinAnimationToRewardPopupDelay = 4;
    int RequiredWinTiles = 3;

    BOOST_DESCRIBE_CLASS(TilesOfFortunePopupView, (BasePopupView),
                         (_infoButton, _inviteButton, _playButton, _timer, _tileSetPayouts, _tiles,
                          _inviteText, _waitingText, _confetti, WinAnimationToRewardPopupDelay,
                          RequiredWinTiles),
                         (), ())
};

/// Plays one game, if a friend has brought one, and says how to get the next.
class TilesOfFortunePopupController : public BasePopupController<TilesOfFortunePopupView> {
public:
    TilesOfFortunePopupController() {
        DefaultAssetName = "TilesOfFortunePopup";
        ComesOnce = true;
    }

protected:
    void OnViewLoaded() override;
    /// Nobody leaves a game by accident.
    void OnClickedToClose() override;

private:
    void UpdateState();
    void Play();
    void OnTileClick(size_t tile);
    const Items& Prize() const { return _prizes.at(static_cast<size_t>(*_game->Winner())); }
    void PlayWinAnimation();
    void ShowRewardPopup();

    std::vector<Items> _prizes;  ///< as the player sees them
    std::optional<TilesOfFortuneGame> _game;
};

class TilesOfFortuneIconView : public PastimeIconView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(TilesOfFortuneIconView, (PastimeIconView), (), (), ())
};

}  // namespace vantrel
