/*
 * Builds a row with one item for each milestone and shows how far the player has come. A completed
 * milestone first fills its ring in an animation; Refresh then sets all items anew from the
 * feature's state.
 */
#include "game/symbols/yin_yang_progress_bar.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "game/user/user_state_data.h"

namespace vantrel {

BaseController* YinYangProgressBarView::CreateController(BaseController& parent) {
    return &parent.CreateOver<YinYangProgressBarController>(*this);
}

void YinYangProgressBarController::OnViewLoaded() {
    _yinYangFeature = GetFeature<YinYangFeature>();
    SceneObject& form = View()->_item->Object();
    for (const MilestoneGc& milestone : _yinYangFeature->Milestones()) {
        auto& item = *form.Copy(form.Parent()).Get<YinYangProgressItemView>();
        item._rewardImage->SetSprite(View()->Engine().assets->FindSprite(milestone.rewardImageName));
        _items.emplace_back(item);
    }
    // The form is only the pattern for the copies and stands for no milestone itself.
    form.SetActive(false);
    Refresh();
    _subscriptions.push_back(_yinYangFeature->OnMilestoneCompleted.Add([this] {
        // The index must have moved on before the event is raised: with milestoneIndex at 1, the
        // ring to fill is item 0.
        DisplayProgressAnimation(*_items[static_cast<size_t>(_yinYangFeature->State().milestoneIndex) - 1]);
    }));
}

void YinYangProgressBarController::Refresh() {
    const int current = _yinYangFeature->State().milestoneIndex;
    const bool isOver = !_yinYangFeature->IsActive();
    // After the end a completed current milestone counts as done too. With three milestones and
    // the index at 2, done is 3 and nothing is marked as failed; if it was not completed, done is
    // 2 and item 2 gets the failed mark.
    const int done = current + (isOver && _yinYangFeature->IsCurrentMilestoneCompleted() ? 1 : 0);
    for (int i = 0; i < static_cast<int>(_items.size()); ++i) {
        YinYangProgressItemView& item = *_items[static_cast<size_t>(i)];
        item._progress->SetFillAmount(i < done ? 1 : 0);
        item._current->SetActive(i == current && !isOver);
        item._completedPoint->SetActive(i < done);
        item._failedCheckmark->SetActive(i >= done && isOver);
        item._rewardImage->SetAlpha(i < done ? 0.7f : 1);
    }
}

// Moves only the ring. The other marks follow in Refresh when it is full, provided the controller
// is still alive.
void YinYangProgressBarController::DisplayProgressAnimation(YinYangProgressItemView& item) {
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
