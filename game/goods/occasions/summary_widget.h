#pragma once

#include "framework/controllers/sub_controller.h"

namespace vantrel {

/// A piece of the summary of a won level that tells more than the reward, such as a bar that grows or a tower
/// that is climbed. It is the controller of a view that lies in the summary's file below "progress"; the
/// widgets play in the order of that file, one after the other or some at once.
class ISummaryWidget {
public:
    virtual ~ISummaryWidget() = default;

    /// Gets ready, while the level is won and the next one is current already. False when there is nothing to
    /// show; then its view stays hidden.
    virtual bool Prepare() = 0;
    /// Whether it plays at once, without waiting until the widget before it has told its story.
    virtual bool PlaysWithPrevious() const { return false; }
    virtual void PlayAnimation(Done onComplete) = 0;
    /// Shows at once how it ends, since the player does not want to wait. `Play` may have begun, and nobody
    /// waits for its report any more.
    virtual void PlayAnimationInstantly() = 0;
};

/// The base of all widgets' controllers. The view comes when the summary tells it, not when it is loaded.
template <class TView>
class SummaryWidgetController : public SubController<TView>, public ISummaryWidget {
protected:
    void OnViewLoaded() override {}
};

}  // namespace vantrel
