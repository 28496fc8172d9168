#pragma once

#include "engine/ui/image.h"
#include "framework/ui/base_view.h"
#include "game/events/base/cycle_end.h"

namespace vantrel {

/// One reward in the row of all that an event has: what it is, and how far the player is.
class ProgressBarItemView : public BaseView {
public:
    enum class State { Ahead, Current, Done, Missed };

    /// Makes the whole row, of which this is the form. Touched, each reward tells what is in it.
    std::vector<Ref<ProgressBarItemView>> CopyFor(const std::vector<MilestoneReward>& track);
    void Show(State state, float progress);
    /// Lets the ring fill all the way round.
    void DisplayProgressAnimation(std::function<void()> onComplete);
    /// Shows what is in the chest, for players who may not think of touching it.
    void TellWhatIsInChest() const;

private:
    void SetReward(const MilestoneReward& reward);
    void ShareWidth(const std::vector<Ref<ProgressBarItemView>>& items) const;

    Ref<Image> _icon, _progressBar;
    Ref<SceneObject> _pointObj, _completedPoint, _failedCheckmark;
    float animFillingTime = 1;
    float _currentTooltipHideDelay = 5;

    bool _isChest = false;

    BOOST_DESCRIBE_CLASS(ProgressBarItemView, (BaseView), (), (),
                         (_icon, _progressBar, _pointObj, _completedPoint, _failedCheckmark, animFillingTime,
                          _currentTooltipHideDelay))
};

}  // namespace vantrel
