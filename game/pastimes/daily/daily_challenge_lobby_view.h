#pragma once

#include "game/goods/notices/pastime_icon.h"

namespace vantrel {

/// The daily challenge's button in the lobby: a calendar's leaf with today's number.
class DailyChallengeLobbyView : public PastimeIconView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(DailyChallengeLobbyView, (PastimeIconView), (), (), ())
};

}  // namespace vantrel
