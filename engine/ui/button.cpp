#include "engine/ui/button.h"

namespace vantrel {

void Button::Click() {
    CallListeners(_onClick);
    _clicked.Raise();
}

void Button::OnPointerClick(const PointerEvent& event) {
    if (event.button == 0 && IsInteractable()) Click();
}

}  // namespace vantrel
