#include "game/level/screen/use_power_up_view.h"

#include "engine/scene/scene_object.h"

namespace vantrel {

void UsePowerUpView::Show(const SceneObject& button, const std::string& text) {
    _text->SetText(text);
    Object().SetActive(true);
    _button = &button;
    OnLateUpdate();
}

void UsePowerUpView::OnLateUpdate() {
    if (!_button) return;
    const Vec2 middle = _button->ToWorld(_button->Rect()->LocalBox().Center());
    _holeRectTransform->SetWorldPosition({middle.x, middle.y, 0});
}

}  // namespace vantrel
