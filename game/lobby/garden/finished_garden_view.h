#pragma once

#include "engine/render/particle_system.h"
#include "framework/stage/stage_service.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/lobby/garden/scene_view.h"

namespace vantrel {

/// Shows a finished garden once more: all that the player has made comes, thing by thing, with nothing else
/// on the screen. Then the player goes on, and this view ends.
class FinishedGardenView : public BaseView {
public:
    /// Begins. `things` are those of the garden, in the order in which they come.
    void ShowAllItems(std::vector<Ref<SceneItemView>> things, const std::string& name,
                      std::function<void()> onContinue);
    /// Goes on, once the button for it is there.
    void GoBack();

private:
    void Play(const std::vector<Ref<SceneItemView>>& things);
    void ShowThing(SceneItemView& thing, size_t number);
    void Celebrate();

    Ref<SceneObject> _ribbon;
    Ref<ExtendedText> _gardenTitle;
    Ref<ParticleSystem> _petals, _shower;  ///< around each thing, and over all in the end
    Ref<ExtendedButton> _sceneContinueBtn;
    float _itemsReappearTiming = 0.65f, _sceneContinueDelay = 0.9f;
    Subscription _click;
    StageTurn _turn;  ///< until the player has had time to enjoy it

    BOOST_DESCRIBE_CLASS(FinishedGardenView, (BaseView), (), (),
                         (_ribbon, _gardenTitle, _petals, _shower, _sceneContinueBtn, _itemsReappearTiming,
                          _sceneContinueDelay))
};

}  // namespace vantrel
