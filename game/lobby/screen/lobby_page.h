#pragma once

#include "framework/controllers/sub_controller.h"

namespace vantrel {

/// The pages of the lobby, from left to right.
enum class MainScreen { Shop, Leaderboard, Home, Team, Collection };

/// One page of the lobby. By itself it shows what its view file holds.
class LobbyPageView : public BaseView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(LobbyPageView, (BaseView), (), (), ())
};

/// The part of a page's controller that the lobby knows; see `LobbyPageOf`.
class LobbyPageController : public SubController<LobbyPageView> {
public:
    /// Shows the page: only pages that can be seen are there.
    void OnScreenEnable() { View()->Object().SetActive(true); }
    void OnScreenDisable() { View()->Object().SetActive(false); }
    /// Called while the pages move: 1 in the middle of the screen, 0 when the page is a page away.
    virtual void OnScreenPositionChange(float) {}

protected:
    void OnViewLoaded() override {}
};

/// The controller of a page that has a view of its own.
template <class TView>
using LobbyPageOf = OfView<LobbyPageController, TView>;

}  // namespace vantrel
