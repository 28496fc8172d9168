/*
 * Pointer clicks need an interactable button; calling `Click` directly skips that check.
 */
#include "engine/ui/button.h"

namespace vantrel {

void Button::Click() {
    CallListeners(_onClick);
    _clicked.Raise();
}

void Button::OnPointerClick(const PointerEvent&) {
    if (IsInteractable()) Click();
}

}  // namespace vantrel
