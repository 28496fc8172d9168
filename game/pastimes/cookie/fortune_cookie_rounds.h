#pragma once

#include "framework/ui/base_view.h"
#include "game/pastimes/cookie/fortune_cookie_records.h"

namespace vantrel {

/// The row of a game's rounds. The current one is in the middle, and larger; golden ones shine.
class FortuneCookieRounds : public BaseView {
public:
    void Show(const std::vector<FortuneCookieRound>& rounds);
    /// Shows a round, counted from 1, as the current one.
    void MoveTo(int round, float seconds);

private:
    Ref<SceneObject> _strip;
    Ref<SceneObject> _normal, _golden;    ///< copied for each round
    Vec2 _scaleUpMultiplier{1.3f, 1.3f};  ///< of the current one
    std::vector<Ref<SceneObject>> _numbers;

    BOOST_DESCRIBE_CLASS(FortuneCookieRounds, (BaseView), (), (),
                         (_strip, _normal, _golden, _scaleUpMultiplier))
};

}  // namespace vantrel
