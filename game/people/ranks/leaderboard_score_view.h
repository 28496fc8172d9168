#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"

namespace vantrel {

struct PlayerScore;

/// One player's row on a board.
class LeaderboardScoreView : public BaseView {
public:
    Ref<Label> _place, _name, _score;
    Ref<Image> _avatar, _medal;
    Ref<SceneObject> _mine;

    /// `place` counts from 1. The first three have a medal for it.
    void Show(size_t place, const PlayerScore& player, const std::string& score);

    BOOST_DESCRIBE_CLASS(LeaderboardScoreView, (BaseView), (_place, _name, _score, _avatar, _medal, _mine),
                         (), ())
};

}  // namespace vantrel
