#pragma once

#include "framework/controllers/base_view_controller.h"
#include "game/events/base/event_track_item.h"
#include "game/events/symbols/yin_yang_feature.h"

namespace vantrel {

/// Shows the event's milestones in a row. After the end it shows which ones were missed.
class YinYangProgressBarView : public BaseView {
public:
    Ref<EventTrackItemView> _item;  ///< copied for each

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(YinYangProgressBarView, (BaseView), (_item), (), ())
};

class YinYangProgressBarController : public BaseViewController<YinYangProgressBarView> {
public:
    /// In that of the current milestone, if it is one.
    void TellWhatIsInChest() const;

protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void Refresh();

    YinYangFeature* _yinYangFeature = nullptr;
    std::vector<Ref<EventTrackItemView>> _items;
};

}  // namespace vantrel
