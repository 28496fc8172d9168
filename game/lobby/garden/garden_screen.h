#pragma once

#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/controllers/sub_controller.h"
#include "framework/platform/sound_player.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/currency_chip_view.h"
#include "game/lobby/garden/finished_garden_view.h"
#include "game/lobby/garden/scene_effects.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/garden/scene_view.h"

namespace vantrel {

/// The buttons and signs over a garden while the player decorates it.
class GardenScreenView : public BaseView {
public:
    Ref<ExtendedText> _gardenTitle;
    Ref<ExtendedButton> _backBtn;
    Ref<ExtendedButton> _playSmallButton;      ///< to the next level, when no clovers are left to spend
    Ref<SceneObject> _chest;                   ///< what the whole garden will bring
    Ref<SceneItemButtonView> _itemButton;      ///< copied for each item
    Ref<SceneObject> _lastGardenGrp;           ///< when there is nothing left to do
    Ref<ParticleSystem> _petals;               ///< around what has just come
    Ref<ExtendedButton> _completeSceneButton;  ///< for testers
    IconFlight _flight;                        ///< of the clovers
    float _completeSceneDelay = 2.3f;          ///< from the last thing to the thanks, or until it has grown

    BaseController* CreateController(BaseController& parent) override;

    void SetProgress(int achieved, int all);
    /// Shows the progress for everybody to see: a light comes from what has just grown, and the bar follows
    /// it.
    void BringProgress(const SceneObject& from, int achieved, int all);

private:
    void MoveProgress(int achieved, int all);
    void PlaceLight(float fill);

    Ref<Image> _progressBar;
    Ref<Label> _progressText;
    Ref<Image> _progressBarFX;  ///< shines at the bar's end while that moves
    Ref<SceneTrailView> _trail;
    Ref<SoundPlayer> _soundPlayer;
    Subscription _landing;  ///< of the trail, which takes the bar along

    BOOST_DESCRIBE_CLASS(GardenScreenView, (BaseView),
                         (_gardenTitle, _backBtn, _playSmallButton, _chest, _itemButton, _lastGardenGrp,
                          _petals, _completeSceneButton, _flight, _completeSceneDelay),
                         (), (_progressBar, _progressText, _progressBarFX, _trail, _soundPlayer))
};

/// Shows the player's garden behind the lobby, and lets it be decorated.
///
/// With its last thing a garden is finished, and the player's record has moved on to the next one; on the
/// screen the finished one still has its great moment, and the next one comes when the player asks for it.
class GardenScreenController : public SubController<GardenScreenView> {
public:
    Event<> OnSceneHideStart;  ///< the player wants back
    /// Raised with true when nothing but the garden is to be seen from now on, and with false when that is
    /// over.
    Event<bool> OnSceneAlone;

    /// Sets the counter from which clovers fly.
    void SetCloverChip(CurrencyChipView& chip) { _clovers = chip; }
    /// Shows the garden itself, with or without its things: behind a level it is bare.
    void ShowAvailableItems();
    void HideAllItems(float seconds = 0);

    void OnSceneShow();
    void Close();
    /// Whether the player may leave. Not while something that was bought is still to grow.
    bool CanBeLeft() const { return View()->_backBtn->Interactable(); }
    /// Does what the back key does while the player stays.
    void GoBack();

protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override;

private:
    /// Loads the garden that the player has come to. False when it can't be shown: then the one before stays.
    bool LoadScene();
    void UpdateItems();
    /// Puts a button over whatever can be bought now.
    void InitItemButtons();
    /// Leads on to the levels, once there is nothing left here that the player can pay.
    void ShowPlayButton();
    /// Lets the buttons come one after the other, and gives the seconds that it takes.
    float BringButtons();
    void HideAllButtons();
    void OnItemBtnClicked(SceneItemConfiguration item, SceneItemButtonView& button);
    void LetLeave(bool canLeave);
    void Reveal(int itemId);
    void ShowCompleteScenePopup();
    void ShowFinishedScene();
    void GoToNextScene();

    SceneFeature* _sceneFeature = nullptr;
    Ref<SceneView> _scene;
    Ref<FinishedGardenView> _finished;     ///< while it is shown
    const SceneConfig* _garden = nullptr;  ///< the one on the screen
    Ref<CurrencyChipView> _clovers;
    std::vector<Ref<SceneItemButtonView>> _buttons;
    Subscriptions _buttonClicks;
};

}  // namespace vantrel
