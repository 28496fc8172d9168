#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

/// The shop's present of the day.
class DailyPackView : public BaseView {
public:
    Items _items;
    Ref<PackageViewV2> _packageView;
    Ref<ExtendedButton> _claimBtn, _watchAdBtn;
    Ref<TimerTextMesh> _cooldownTimer;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(DailyPackView, (BaseView),
                         (_items, _packageView, _claimBtn, _watchAdBtn, _cooldownTimer), (), ())
};

/// Gives the shop's present of the day for an advertisement, and without one to those who have the pass.
class DailyPackController : public SubController<DailyPackView> {
protected:
    void OnViewLoaded() override;

private:
    void UpdateState();
    void UpdateButtons();
    void Claim();

    bool _isWatching = false;
};

/// The shop's offer to whoever has no lives left, or only one: all of them, for an advertisement.
class LivesPackView : public BaseView {
public:
    Ref<ExtendedButton> _watchAdBtn;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(LivesPackView, (BaseView), (_watchAdBtn), (), ())
};

class LivesPackController : public SubController<LivesPackView> {
protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
