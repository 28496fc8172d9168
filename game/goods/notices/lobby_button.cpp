#include "game/goods/notices/lobby_button.h"

#include "engine/render/draw_groups.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout_element.h"

namespace vantrel {

void StandBack(SceneObject& button, bool isDone) {
    constexpr float pale = 0.6f;
    button.Get<CanvasGroup>()->SetAlpha(isDone ? pale : 1);
    button.Get<LayoutElement>()->SetLast(isDone);
}

}  // namespace vantrel
