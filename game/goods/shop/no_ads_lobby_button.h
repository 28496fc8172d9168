#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"

namespace vantrel {

/// Counts down the time without advertisements. It is there only while some is left.
class NoAdsBundleView : public BaseView {
public:
    Ref<TimerTextMesh> _cooldownTimer;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(NoAdsBundleView, (BaseView), (_cooldownTimer), (), ())
};

class NoAdsBundleController : public SubController<NoAdsBundleView> {
protected:
    void OnViewLoaded() override;

private:
    void UpdateState();
};

/// The same countdown as a sign in the lobby, and the way to more of that time.
class NoAdsLobbyButton : public NoAdsBundleView {
public:
    Ref<ExtendedButton> _button;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(NoAdsLobbyButton, (NoAdsBundleView), (_button), (), ())
};

class NoAdsLobbyButtonController : public NoAdsBundleController {
protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
