#include "game/events/symbols/yin_yang_progress_bar.h"

#include "game/events/symbols/yin_yang_records.h"

namespace vantrel {

BaseController* YinYangProgressBarView::CreateController(BaseController& parent) {
    return &parent.CreateOver<YinYangProgressBarController>(*this);
}

void YinYangProgressBarController::OnViewLoaded() {
    _yinYangFeature = GetFeature<YinYangFeature>();
    _items = View()->_item->CopyFor(_yinYangFeature->Track());
    Refresh();
}

void YinYangProgressBarController::ShowReached(int milestone, std::function<void()> onComplete) {
    const auto showNext = WhileAlive([this, onComplete = std::move(onComplete)] {
        Refresh();
        onComplete();
    });
    _items[static_cast<size_t>(milestone)]->DisplayProgressAnimation(showNext);
}

void YinYangProgressBarController::Refresh() {
    const int current = _yinYangFeature->State().milestoneIndex;
    using State = ProgressBarItemView::State;
    for (int i = 0; i < static_cast<int>(_items.size()); ++i) {
        const State state = i < current ? State::Done : i == current ? State::Current : State::Ahead;
        _items[static_cast<size_t>(i)]->Show(state, i < current ? 1 : 0);
    }
}

void YinYangProgressBarController::TellWhatIsInChest() const {
    const auto current = static_cast<size_t>(_yinYangFeature->State().milestoneIndex);
    if (current < _items.size()) _items[current]->TellWhatIsInChest();
}

}  // namespace vantrel
