#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace vantrel {

/// What an object asks of the group that places it, in canvas units.
class LayoutElement : public Component {
public:
    /// The least room that it takes, however narrow the group gets.
    Vec2 MinimumSize() const { return _minimumSize; }
    void SetMinimumSize(Vec2 size) { _minimumSize = size; }
    /// The room that it would like; below 0 for what its picture, its text or its own group would like.
    Vec2 PreferredSize() const { return _preferredSize; }
    void SetPreferredSize(Vec2 size) { _preferredSize = size; }
    /// Whether the group leaves it out, so that it stays where it is.
    bool IsIgnored() const { return _ignoreLayout; }
    void SetIgnored(bool ignored) { _ignoreLayout = ignored; }
    /// Whether its group places it behind all others. It is drawn in its own turn all the same.
    bool IsLast() const { return _isLast; }
    void SetLast(bool isLast) { _isLast = isLast; }

private:
    Vec2 _minimumSize, _preferredSize{-1, -1};
    bool _ignoreLayout = false, _isLast = false;

    BOOST_DESCRIBE_CLASS(LayoutElement, (Component), (), (),
                         (_minimumSize, _preferredSize, _ignoreLayout, _isLast))
};

}  // namespace vantrel
