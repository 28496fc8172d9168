#include "apps/game/impatient_finger.h"

#include <algorithm>

#include "engine/runtime/runtime.h"
#include "engine/ui/button.h"
#include "framework/core/running_services.h"
#include "framework/popups/popup_service.h"

namespace vantrel {

bool ImpatientFinger::LiesOnButton(Vec2 place) {
    const Drawable* element = _runtime.input.ElementAt(_runtime.scene, place);
    for (const SceneObject* object = element ? &element->Object() : nullptr; object;
         object = object->Parent()) {
        if (object->Get<Button>()) return true;
    }
    return false;
}

void ImpatientFinger::AfterFrame() {
    constexpr int framesToCome = 40, framesOfTap = 3;
    const auto* popups = RunningServices::Find<PopupService>();
    if (!popups) return;
    if (const int top = popups->GetTopActivePopupId(); top > _newestPopup) {
        _newestPopup = top;
        _framesOfPopup = 0;
        if (std::ranges::any_of(_runtime.scene.Roots(), [](const auto& root) {
                return root->Name() == "Advertisement" && root->IsActive();
            }))
            _fault = "a popup has come below an advertisement";
    }
    if (++_framesOfPopup > framesToCome || _framesOfPopup % framesOfTap != 0) return;
    const Vec2 place{_chance.Range(-5.5f, 5.5f), _chance.Range(-12.0f, 12.0f)};
    if (_runtime.input.IsPointerDown() || LiesOnButton(place)) return;
    _runtime.input.PointerDown(_runtime.scene, place);
    _runtime.input.PointerUp(_runtime.scene, place);
}

}  // namespace vantrel
