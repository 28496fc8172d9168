#include "game/events/symbols/yin_yang_progress_bar.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/ui/sprite_holder.h"
#include "game/events/symbols/yin_yang_records.h"
#include "game/goods/rewards/contents_hint.h"

namespace vantrel {

BaseController* YinYangProgressBarView::CreateController(BaseController& parent) {
    return &parent.CreateOver<YinYangProgressBarController>(*this);
}

void YinYangProgressBarController::OnViewLoaded() {
    _yinYangFeature = GetFeature<YinYangFeature>();
    SceneObject& form = View()->_item->Object();
    for (const MilestoneGc& milestone : _yinYangFeature->Milestones()) {
        auto& item = *form.Copy(form.Parent()).Get<EventTrackItemView>();
        item._rewardImage->SetSprite(GetSprite(*View()->Engine().assets, milestone.rewardImageName));
        ContentsHint::Give(item._rewardImage->Object(), ContentsOf(milestone.reward));
        _items.emplace_back(item);
    }
    form.SetActive(false);
    Refresh();
    Listen(_yinYangFeature->OnMilestoneCompleted, [this] {
        DisplayProgressAnimation(*_items[static_cast<size_t>(_yinYangFeature->State().milestoneIndex) - 1]);
    });
}

void YinYangProgressBarController::Refresh() {
    const int current = _yinYangFeature->State().milestoneIndex;
    const bool isOver = !_yinYangFeature->IsActive();
    const int done = current + (isOver && _yinYangFeature->IsCurrentMilestoneCompleted() ? 1 : 0);
    using State = EventTrackItemView::State;
    for (int i = 0; i < static_cast<int>(_items.size()); ++i) {
        const State state = i < done       ? State::Done
                            : isOver       ? State::Missed
                            : i == current ? State::Current
                                           : State::Ahead;
        _items[static_cast<size_t>(i)]->Show(state, i < done ? 1 : 0);
    }
}

void YinYangProgressBarController::DisplayProgressAnimation(EventTrackItemView& item) {
    constexpr float animFillingTime = 1;
    Image& ring = *item._progress;
    View()
        ->Engine()
        .tweens
        ->To(
            &ring, [&ring] { return ring.FillAmount(); },
            [&ring](float amount) { ring.SetFillAmount(amount); }, 1.0f, animFillingTime)
        ->OnComplete(WhileAlive([this] { Refresh(); }));
}

}  // namespace vantrel
