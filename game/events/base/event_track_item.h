#pragma once

#include "engine/ui/image.h"
#include "framework/ui/base_view.h"
#include "game/events/base/cycle_end.h"

namespace vantrel {

/// One reward in the row of all that an event has: what it is, and how far the player is.
class EventTrackItemView : public BaseView {
public:
    enum class State { Ahead, Current, Done, Missed };

    /// The whole row, of which this is the form. Touched, each one tells what is in it.
    std::vector<Ref<EventTrackItemView>> CopyFor(const std::vector<TrackStop>& track);
    void Show(State state, float progress);
    /// The ring goes all the way round.
    void Fill(std::function<void()> onComplete);
    /// For whoever may not think of touching a chest.
    void TellWhatIsInChest() const;

private:
    void SetReward(const TrackStop& stop);

    Ref<Image> _rewardImage, _progress;
    Ref<SceneObject> _current, _completedPoint, _failedCheckmark;

    bool _isChest = false;

    BOOST_DESCRIBE_CLASS(EventTrackItemView, (BaseView), (), (),
                         (_rewardImage, _progress, _current, _completedPoint, _failedCheckmark))
};

}  // namespace vantrel
