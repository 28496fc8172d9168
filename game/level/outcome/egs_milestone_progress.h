#pragma once

#include "framework/controllers/base_view_controller.h"
#include "game/goods/occasions/milestone_progress.h"
#include "game/goods/occasions/summary_widget.h"
#include "game/level/outcome/egs_progress_view.h"
#include "game/level/outcome/summary_records.h"

namespace vantrel {

/// A bar that leads to the next reward of an event.
class EGSMilestoneProgressView : public EGSProgressView {
public:
    Ref<Image> _featureIcon;
    Ref<Image> _rewardIcon;
    /// The event to show, only when the level has added something to it. None stands for the one that is to
    /// be shown first.
    FeatureType _feature = FeatureType::None;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(EGSMilestoneProgressView, (EGSProgressView), (_featureIcon, _rewardIcon, _feature),
                         (), ())
};

class EGSMilestoneProgressController : public SummaryWidgetController<EGSMilestoneProgressView> {
public:
    bool Prepare() override;
    bool PlaysWithPrevious() const override { return View()->_feature != FeatureType::None; }
    void PlayAnimation(Done onComplete) override;
    void PlayAnimationInstantly() override { View()->PlayProgressInstantly(); }

private:
    /// Chooses the event to show first, and remembers it for the next summaries.
    MilestoneProgressData ChooseFirst(const EndGameSummaryNextRewardData& settings);

    MilestoneProgressData _milestone;
};

}  // namespace vantrel
