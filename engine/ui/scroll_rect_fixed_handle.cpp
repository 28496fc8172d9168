#include "engine/ui/scroll_rect_fixed_handle.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

namespace vantrel {

void ScrollRectFixedHandle::OnLateUpdate() {
    const SceneObject* content = _scroll->Content();
    const float seen = _scroll->Viewport().Rect()->Size().y;
    const float all = content ? content->Rect()->Size().y * content->LocalScale().y : 0;
    _handle->SetActive(all > seen);
    if (all <= seen) return;
    const float size = UseFixedSize ? FixedHandleSize : std::max(seen / all, MinHandleSize);
    const float low = std::clamp(_scroll->NormalizedPosition().y, 0.0f, 1.0f) * (1 - size);
    _handle->Rect()->SetAnchors({0, low}, {1, low + size});
    _handle->Rect()->SetOffsets({}, {});
}

}  // namespace vantrel
