#include "game/level/screen/play_look.h"

#include "engine/animation/tweens.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"

namespace vantrel {

PlayLook& PlayLooks::Show(const std::string& name) {
    constexpr float blendTime = 0.35f;  // as long as the lobby takes to leave
    SceneObject* shown = Object().Find(name);
    if (!shown) shown = Object().Find("Default");
    for (const auto& look : Object().Children()) {
        const bool isShown = look.get() == shown, wasShown = look->IsActive();
        if (!isShown && !wasShown) continue;
        CanvasGroup& group = *look->Get<CanvasGroup>();
        Engine().tweens->KillTarget(group);
        if (!wasShown) group.SetAlpha(0);
        look->SetActive(true);
        Engine().tweens->Fade(group, isShown ? 1 : 0, blendTime)->OnComplete([object = look.get(), isShown] {
            object->SetActive(isShown);
        });
    }
    return *shown->Get<PlayLook>();
}

}  // namespace vantrel
