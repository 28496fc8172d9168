#pragma once

#include "framework/popups/popup_controller.h"

namespace vantrel {

class LeaderboardInfoPopupView : public BasePopupView {
    BOOST_DESCRIBE_CLASS(LeaderboardInfoPopupView, (BasePopupView), (), (), ())
};

/// The rules of the weekly contest.
class LeaderboardInfoPopupController : public BasePopupController<LeaderboardInfoPopupView> {
public:
    LeaderboardInfoPopupController() { DefaultAssetName = "LeaderboardInfoPopup"; }
};

}  // namespace vantrel
