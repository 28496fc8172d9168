#pragma once

#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/currency_chip_view.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/garden/scene_view.h"

namespace vantrel {

/// The buttons and signs over a garden while the player decorates it.
class GardenScreenView : public BaseView {
public:
    Ref<ExtendedText> _gardenTitle;
    Ref<Image> _progressBar;
    Ref<Label> _progressText;
    Ref<ExtendedButton> _backBtn;
    Ref<SceneObject> _chest;               ///< what the whole garden will bring
    Ref<SceneItemButtonView> _itemButton;  ///< copied for each item
    Ref<SceneObject> _lastGardenGrp;       ///< when there is nothing left to do
    Ref<ParticleSystem> _petals;           ///< around what has just come

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(GardenScreenView, (BaseView),
                         (_gardenTitle, _progressBar, _progressText, _backBtn, _chest, _itemButton,
                          _lastGardenGrp, _petals),
                         (), ())
};

/// Shows the player's garden behind the lobby, and lets it be decorated.
class GardenScreenController : public BaseViewController<GardenScreenView> {
public:
    Event<> OnSceneHide;  ///< the player wants back

    /// Clovers fly from there.
    void SetCloverChip(CurrencyChipView& chip) { _clovers = chip; }
    /// The garden itself, with or without its things: behind a level it is bare.
    void ShowAvailableItems();
    void HideAllItems();

    void OnSceneShow();
    void Close();
    /// Not while something that was bought is still to grow.
    bool CanBeLeft() const { return View()->_backBtn->Interactable(); }

protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override;
    void InitializeAutoInTransition() override {}

private:
    void LoadScene();
    void UpdateProgress();
    void UpdateButtons();
    void RemoveButtons();
    void Buy(SceneItemConfiguration item, SceneItemButtonView& button);
    void LetLeave(bool canLeave);
    void Reveal(int itemId);
    void CompleteScene();

    SceneFeature* _feature = nullptr;
    Ref<SceneView> _scene;
    int _sceneId = 0, _itemsToAchieve = 0;
    Ref<CurrencyChipView> _clovers;
    std::vector<Ref<SceneItemButtonView>> _buttons;
    Subscriptions _buttonClicks;
};

}  // namespace vantrel
