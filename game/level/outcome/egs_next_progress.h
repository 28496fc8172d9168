#pragma once

#include "framework/controllers/base_view_controller.h"
#include "game/goods/occasions/summary_widget.h"
#include "game/level/outcome/egs_progress_view.h"

namespace vantrel {

/// A bar that leads to the next kind of tiles, which introduces itself at the end.
class EGSNextMechanicView : public EGSProgressView {
public:
    Ref<SceneObject> _picture;  ///< the place for one of these tiles

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(EGSNextMechanicView, (EGSProgressView), (_picture), (), ())
};

class EGSNextMechanicController : public SummaryWidgetController<EGSNextMechanicView> {
public:
    bool Prepare() override;
    void PlayAnimation(Done onComplete) override;
    void PlayAnimationInstantly() override;

private:
    /// Introduces the next kind of tiles if it comes with the next level. Goes on in either case.
    void ShowNewMechanicsPopup(std::function<void()> onClosed);
};

/// A bar that leads to the next feature that opens, and says how many levels are left.
class UnlockFeatureProgressView : public EGSProgressView {
public:
    Ref<Image> _featureIcon;

    BaseController* CreateController(BaseController& parent) override;

protected:
    std::string TextOf(int level, int unlockLevel) const override;

private:
    BOOST_DESCRIBE_CLASS(UnlockFeatureProgressView, (EGSProgressView), (_featureIcon), (), ())
};

class UnlockFeatureProgressController : public SummaryWidgetController<UnlockFeatureProgressView> {
public:
    bool Prepare() override;
    bool PlaysWithPrevious() const override { return true; }
    void PlayAnimation(Done onComplete) override;
    void PlayAnimationInstantly() override { View()->PlayProgressInstantly(); }
};

}  // namespace vantrel
