#pragma once

#include "engine/ui/scroll_area.h"

namespace vantrel {

/// A scrollbar: shows at the side of a list which part of it is in sight. It lies beside the `ScrollArea`;
/// the handle moves up and down in the object that it lies in, and goes while there is nothing to scroll.
class ScrollRectFixedHandle : public Component {
public:
    void OnCreate() override { _scroll = Object().Get<ScrollArea>(); }
    void OnLateUpdate() override;

private:
    Ref<SceneObject> _handle;
    // Parts of its track.
    float MinHandleSize = 0.1f, FixedHandleSize = 0.2f;
    bool UseFixedSize = false;  ///< however long the list is

    Ref<ScrollArea> _scroll;

    BOOST_DESCRIBE_CLASS(ScrollRectFixedHandle, (Component), (), (),
                         (_handle, MinHandleSize, FixedHandleSize, UseFixedSize))
};

}  // namespace vantrel
