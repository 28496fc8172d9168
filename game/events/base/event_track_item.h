#pragma once

#include "engine/ui/image.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// One reward in the row of all that an event has: what it is, and how far the player is.
class EventTrackItemView : public BaseView {
public:
    enum class State { Ahead, Current, Done, Missed };

    Ref<Image> _rewardImage, _progress;

    void Show(State state, float progress);

private:
    Ref<SceneObject> _current, _completedPoint, _failedCheckmark;

    BOOST_DESCRIBE_CLASS(EventTrackItemView, (BaseView), (_rewardImage, _progress), (),
                         (_current, _completedPoint, _failedCheckmark))
};

}  // namespace vantrel
