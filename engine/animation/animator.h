#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/animation/clip_player.h"

namespace vantrel {

/// A player of clips that is told what has happened instead of what to play: the trigger "In" begins the clip
/// "In".
class Animator : public ClipPlayer {
public:
    /// Begins the clip with that name when the animators are next moved on; `IsInTransition` until then.
    void SetTrigger(std::string_view trigger) { _next = trigger; }
    /// Begins the clip with that name for true, and the one named "Not" and the name for false.
    void SetBool(std::string_view name, bool value);
    bool GetBool(std::string_view name) const;
    bool IsInTransition() const { return !_next.empty(); }

private:
    std::map<std::string, bool, std::less<>> _bools;

    BOOST_DESCRIBE_CLASS(Animator, (ClipPlayer), (), (), ())
};

}  // namespace vantrel
