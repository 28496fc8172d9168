#include "game/events/base/event_track_item.h"

namespace vantrel {

void EventTrackItemView::Show(State state, float progress) {
    _progress->SetFillAmount(progress);
    _current->SetActive(state == State::Current);
    _completedPoint->SetActive(state == State::Done);
    _failedCheckmark->SetActive(state == State::Missed);
    _rewardImage->SetAlpha(state == State::Done ? 0.7f : 1);
}

}  // namespace vantrel
