#pragma once

#include "engine/animation/clip_player.h"
#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/controllers/base_view_controller.h"
#include "game/goods/milestones/milestone_progress.h"
#include "game/goods/milestones/summary_widget.h"
#include "game/level/outcome/summary_records.h"

namespace vantrel {

/// How full a bar looks. The last stretch stays empty until the target is reached, since what waits there
/// covers the end of the bar.
float BarFillAmount(int progress, int target);

/// A bar in the summary of a won level. It grows by what the level has brought; what waits at its end wobbles
/// when it is near.
class EGSProgressView : public BaseView {
public:
    /// `nearCompletion` is the share of the target from which it wobbles; 0 for never.
    void Initialize(int progress, int target, int update, float nearCompletion);
    void PlayProgressAnimation(std::function<void()> onComplete);
    void PlayProgressInstantly();

private:
    void Show(int progress);
    void Complete();

    Ref<Image> _progressBar;
    Ref<Label> _progressText;
    Ref<ClipPlayer> _goal;
    Ref<SceneObject> _checkMark;
    int _progress = 0, _target = 0, _end = 0;
    float _nearCompletion = 0;
    bool _isAnimationCompleted = false;

    BOOST_DESCRIBE_CLASS(EGSProgressView, (BaseView), (), (),
                         (_progressBar, _progressText, _goal, _checkMark))
};

/// A bar that leads to the next reward of an event.
class EGSMilestoneProgressView : public EGSProgressView {
public:
    Ref<Image> _featureIcon;
    /// Shows only when the level has added something. None stands for the event that is to be shown first.
    FeatureType _feature = FeatureType::None;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(EGSMilestoneProgressView, (EGSProgressView), (_featureIcon, _feature), (), ())
};

class EGSMilestoneProgressController : public BaseViewController<EGSMilestoneProgressView>,
                                       public ISummaryWidget {
public:
    bool Prepare() override;
    void Play(Done onComplete) override;
    void Skip() override { View()->PlayProgressInstantly(); }

protected:
    void OnViewLoaded() override {}
    void InitializeAutoInTransition() override {}

private:
    /// Remembers it for the next summaries.
    MilestoneProgressData ChooseFirst(const EndGameSummaryNextRewardData& settings);

    MilestoneProgressData _milestone;
};

/// A bar that leads to the next kind of tiles, which introduces itself at the end.
class EGSNextMechanicView : public EGSProgressView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(EGSNextMechanicView, (EGSProgressView), (), (), ())
};

class EGSNextMechanicController : public BaseViewController<EGSNextMechanicView>, public ISummaryWidget {
public:
    bool Prepare() override;
    void Play(Done onComplete) override;
    void Skip() override;

protected:
    void OnViewLoaded() override {}
    void InitializeAutoInTransition() override {}

private:
    /// If it comes with the next level. Goes on in either case.
    void ShowNewMechanic(std::function<void()> onClosed);
};

}  // namespace vantrel
