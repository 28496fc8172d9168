#include "game/level/screen/play_look.h"

#include "engine/scene/scene_object.h"

namespace vantrel {

PlayLook& PlayLooks::Show(const std::string& name) {
    SceneObject* shown = Object().Find(name);
    if (!shown) shown = Object().Find("Default");
    for (const auto& look : Object().Children()) look->SetActive(look.get() == shown);
    return *shown->Get<PlayLook>();
}

}  // namespace vantrel
