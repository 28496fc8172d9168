#include "game/lobby/garden/finished_garden_view.h"

#include <algorithm>
#include <iterator>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/core/running_services.h"
#include "framework/platform/feedback.h"
#include "framework/platform/sound_service.h"

namespace vantrel {

void FinishedGardenView::ShowAllItems(std::vector<Ref<SceneItemView>> things, const std::string& name,
                                      std::function<void()> onContinue) {
    _gardenTitle->Translate(name);
    _ribbon->SetActive(false);
    _sceneContinueBtn->Object().SetActive(false);
    _click = _sceneContinueBtn->AddListener([this, onContinue = std::move(onContinue)] {
        _sceneContinueBtn->SetInteractable(false);
        onContinue();
        Out([this] { DestroyView(); });
    });
    _turn.Ask(RunningServices::Find<StageService>(), StageRole::Show,
              [this, things = std::move(things)] { Play(things); });
}

void FinishedGardenView::GoBack() {
    if (_sceneContinueBtn->Object().IsActive() && _sceneContinueBtn->IsInteractable())
        _sceneContinueBtn->Click();
}

void FinishedGardenView::Play(const std::vector<Ref<SceneItemView>>& things) {
    constexpr float timeToBreathe = 0.7f;
    const auto show = Engine().tweens->NewSequence(this)->AppendInterval(timeToBreathe);
    for (size_t i = 0; i < things.size(); ++i) {
        show->AppendCallback([this, thing = things[i], i] {
            if (thing) ShowThing(*thing, i);
        });
        show->AppendInterval(_itemsReappearTiming);
    }
    show->AppendInterval(_sceneContinueDelay)->AppendCallback([this] { Celebrate(); });
}

void FinishedGardenView::ShowThing(SceneItemView& thing, size_t number) {
    // One scale upwards, and the last things stay on its top.
    constexpr float scale[] = {1, 9 / 8.0f, 5 / 4.0f, 3 / 2.0f, 5 / 3.0f, 2, 9 / 4.0f, 5 / 2.0f};
    if (auto* sound = RunningServices::Find<SoundService>())
        sound->LoadAndPlaySound("sfx_bloom", 0, true,
                                {.Pitch = scale[std::min(number, std::size(scale) - 1)]});
    const Vec2 center = thing.Object().Rect()->WorldCenter();
    _petals->Object().SetWorldPosition({center.x, center.y, 0});
    _petals->Play();
    thing.Reveal();
    Vibrate(VibrationTarget::LobbyFeatureGained);
}

void FinishedGardenView::Celebrate() {
    constexpr float timeToLook = 0.9f, timeToEnjoy = 4;
    PlaySound("music_win");
    DuckMusic(5.5f);
    _shower->Play();
    _ribbon->SetActive(true);
    Engine().tweens->DelayedCall(this, timeToLook, [this] { _sceneContinueBtn->Object().SetActive(true); });
    Engine().tweens->DelayedCall(this, timeToEnjoy, [this] { _turn.End(); });
}

}  // namespace vantrel
