#include "game/events/base/event_track_item.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "framework/ui/sprite_holder.h"
#include "game/events/base/live_event_feature.h"
#include "game/goods/rewards/chest_skin.h"
#include "game/goods/rewards/contents_hint.h"

namespace vantrel {

void EventTrackItemView::SetReward(const Items& reward, const std::string& picture) {
    _isChest = reward.HasChest();
    _rewardImage->SetSprite(
        GetSprite(*Engine().assets, _isChest ? ChestSkinOf(reward._chests.front()._skin).closed : picture));
    ContentsHint::Give(_rewardImage->Object(), Unpacked(reward));
}

void EventTrackItemView::Show(State state, float progress) {
    _progress->SetFillAmount(progress);
    _current->SetActive(state == State::Current);
    _completedPoint->SetActive(state == State::Done);
    _failedCheckmark->SetActive(state == State::Missed);
    _rewardImage->SetAlpha(state == State::Done ? 0.7f : 1);
}

void EventTrackItemView::Fill(std::function<void()> onComplete) {
    constexpr float fillTime = 1;
    PlaySound("sfx_unlock");
    Engine()
        .tweens
        ->To(
            _progress.Get(), [this] { return _progress->FillAmount(); },
            [this](float amount) { _progress->SetFillAmount(amount); }, 1.0f, fillTime)
        ->OnComplete(std::move(onComplete));
}

void EventTrackItemView::TellWhatIsInChest() const {
    constexpr float timeToRead = 5;
    // Above the track are the buttons that close and explain the event.
    if (_isChest) _rewardImage->Object().Get<ContentsHint>()->Tell(timeToRead, TooltipAnchor::Bottom);
}

}  // namespace vantrel
