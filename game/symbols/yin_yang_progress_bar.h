#pragma once

#include "engine/ui/image.h"
#include "framework/controllers/base_view_controller.h"
#include "game/symbols/yin_yang_feature.h"

namespace vantrel {

/// One milestone: what it brings, and whether it is done.
class YinYangProgressItemView : public BaseView {
public:
    Ref<Image> _rewardImage, _progress;
    Ref<SceneObject> _current, _completedPoint, _failedCheckmark;

    BOOST_DESCRIBE_CLASS(YinYangProgressItemView, (BaseView),
                         (_rewardImage, _progress, _current, _completedPoint, _failedCheckmark), (), ())
};

/// All milestones in a row. After the end it shows which ones were missed.
class YinYangProgressBarView : public BaseView {
public:
    Ref<YinYangProgressItemView> _item;  ///< copied for each

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(YinYangProgressBarView, (BaseView), (_item), (), ())
};

class YinYangProgressBarController : public BaseViewController<YinYangProgressBarView> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void Refresh();
    void DisplayProgressAnimation(YinYangProgressItemView& item);

    YinYangFeature* _yinYangFeature = nullptr;
    std::vector<Ref<YinYangProgressItemView>> _items;
};

}  // namespace vantrel
