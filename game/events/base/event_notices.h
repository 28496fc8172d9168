#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/events/base/cycle_end.h"
#include "game/events/base/event_track_item.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

class LiveEventFeature;

class EventAnnouncePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> showEventBtn;
    Ref<TimerTextMesh> _timer;

    BOOST_DESCRIBE_CLASS(EventAnnouncePopupView, (BasePopupView), (showEventBtn, _timer), (), ())
};

/// Announces an event that has begun, and leads to it.
class EventAnnouncePopupController : public BasePopupController<EventAnnouncePopupView> {
public:
    EventAnnouncePopupController(LiveEventFeature& feature, const NamedView& view) : _feature(feature) {
        Use(view);
    }

protected:
    void OnViewLoaded() override;

private:
    LiveEventFeature& _feature;
};

class EventEndedPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _homeBtn, _claimBtn;
    Ref<SceneObject> _frame, _rewardGo;
    Ref<PackageViewV2> _rewardView;
    Ref<ProgressBarItemView> _trackItem;  ///< copied for each reward that there was

    static constexpr FieldNote fieldNotes[] = {{"_trackItem", MayBeUnset}};
    BOOST_DESCRIBE_CLASS(EventEndedPopupView, (BasePopupView),
                         (_homeBtn, _claimBtn, _frame, _rewardGo, _rewardView, _trackItem), (), ())
};

/// Tells that an event is over and what was reached in it, and hands over what was earned.
class EventEndedPopupController : public BasePopupController<EventEndedPopupView> {
public:
    EventEndedPopupController(LiveEventFeature& feature, const NamedView& view, CycleEnd cycle)
        : _feature(feature), _cycle(std::move(cycle)) {
        Use(view);
    }

protected:
    void OnViewLoaded() override;

private:
    void ShowTrack();

    LiveEventFeature& _feature;
    const CycleEnd _cycle;
};

}  // namespace vantrel
