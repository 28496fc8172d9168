#pragma once

#include "framework/controllers/sub_controller.h"
#include "game/events/base/event_track_item.h"
#include "game/events/symbols/yin_yang_feature.h"

namespace vantrel {

/// Shows the event's milestones in a row.
class YinYangProgressBarView : public BaseView {
public:
    Ref<ProgressBarItemView> _item;  ///< copied for each

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(YinYangProgressBarView, (BaseView), (_item), (), ())
};

class YinYangProgressBarController : public SubController<YinYangProgressBarView> {
public:
    /// Fills the ring of a milestone that was just reached, and marks the next one.
    void ShowReached(int milestone, std::function<void()> onComplete);
    /// Shows what is in the chest of the current milestone, if it is one.
    void TellWhatIsInChest() const;

protected:
    void OnViewLoaded() override;

private:
    void Refresh();

    YinYangFeature* _yinYangFeature = nullptr;
    std::vector<Ref<ProgressBarItemView>> _items;
};

}  // namespace vantrel
