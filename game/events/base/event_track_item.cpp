#include "game/events/base/event_track_item.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/ui/layout_group.h"
#include "framework/platform/feedback.h"
#include "framework/ui/sprite_holder.h"
#include "game/events/base/live_event_feature.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/goods/rewards/reward_picture.h"

namespace vantrel {

std::vector<Ref<ProgressBarItemView>> ProgressBarItemView::CopyFor(
    const std::vector<MilestoneReward>& track) {
    std::vector<Ref<ProgressBarItemView>> items;
    for (const MilestoneReward& reward : track) {
        SceneObject& item = Object().Copy(Object().Parent());
        item.SetActive(true);
        items.emplace_back(*item.Get<ProgressBarItemView>())->SetReward(reward);
    }
    Object().SetActive(false);
    ShareWidth(items);
    return items;
}

/// Makes all rewards smaller, and the gaps between them, if there are more than fit.
void ProgressBarItemView::ShareWidth(const std::vector<Ref<ProgressBarItemView>>& items) const {
    const SceneObject& row = *Object().Parent();
    auto& layout = *row.Get<LayoutGroup>();
    const auto count = static_cast<float>(items.size());
    const float gap = layout.Spacing().x, wanted = count * (Object().Rect()->Size().x + gap) - gap;
    const float share = row.Rect()->Size().x / wanted;
    if (share >= 1) return;
    layout.SetSpacing(layout.Spacing() * share);
    for (const auto& item : items) item->Object().SetLocalScale(share);
}

/// A chest has a picture of its own, whatever the server names.
void ProgressBarItemView::SetReward(const MilestoneReward& reward) {
    const Items items = FromGameContentItems(reward.reward);
    _isChest = items.HasChest();
    const bool showsWhatItIs = _isChest || reward.picture.empty();
    _icon->SetSprite(GetSprite(*Engine().assets, showsWhatItIs ? PictureOf(items) : reward.picture));
    ContentsHint::Give(_icon->Object(), Unpacked(items));
}

void ProgressBarItemView::Show(State state, float progress) {
    _progressBar->SetFillAmount(progress);
    _pointObj->SetActive(state == State::Current);
    _completedPoint->SetActive(state == State::Done);
    _failedCheckmark->SetActive(state == State::Missed);
    _icon->SetAlpha(state == State::Done ? 0.7f : 1);
}

void ProgressBarItemView::DisplayProgressAnimation(std::function<void()> onComplete) {
    constexpr float untilLight = 0.25f;  // a chest has just closed, and its shade still lifts
    PlaySound("sfx_unlock");
    Engine()
        .tweens
        ->To(
            _progressBar.Get(), [this] { return _progressBar->FillAmount(); },
            [this](float amount) { _progressBar->SetFillAmount(amount); }, 1.0f, animFillingTime)
        ->SetDelay(untilLight)
        ->OnComplete(std::move(onComplete));
}

void ProgressBarItemView::TellWhatIsInChest() const {
    // Above the track are the buttons that close and explain the event.
    if (_isChest)
        _icon->Object().Get<ContentsHint>()->ShowTooltip(_currentTooltipHideDelay, TooltipAnchor::Bottom);
}

}  // namespace vantrel
