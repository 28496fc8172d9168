#include "game/events/base/event_track_item.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "framework/ui/sprite_holder.h"
#include "game/events/base/live_event_feature.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/goods/rewards/reward_picture.h"

namespace vantrel {

std::vector<Ref<EventTrackItemView>> EventTrackItemView::CopyFor(const std::vector<TrackStop>& track) {
    std::vector<Ref<EventTrackItemView>> items;
    for (const TrackStop& stop : track) {
        SceneObject& item = Object().Copy(Object().Parent());
        item.SetActive(true);
        items.emplace_back(*item.Get<EventTrackItemView>())->SetReward(stop);
    }
    Object().SetActive(false);
    return items;
}

/// A chest looks as it is, whatever picture the server names.
void EventTrackItemView::SetReward(const TrackStop& stop) {
    const Items reward = FromGameContentItems(stop.reward);
    _isChest = reward.HasChest();
    const bool showsWhatItIs = _isChest || stop.picture.empty();
    _rewardImage->SetSprite(GetSprite(*Engine().assets, showsWhatItIs ? PictureOf(reward) : stop.picture));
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
