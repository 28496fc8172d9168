#include "framework/ui/pointer_cursor.h"

#include <utility>

#include "engine/bundles/asset_source.h"
#include "engine/input/input.h"
#include "engine/render/window.h"
#include "engine/ui/toggle.h"
#include "framework/flow/mono_service.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

void PointerCursor::Initialize() {
    _arrow = Make(Config().ArrowCursor, Config().ArrowCursorHotspot);
    _hand = Make(Config().HandCursor, Config().HandCursorHotspot);
    if (_arrow) Window::SetCursor(_arrow.get());
    if (_hand) Listen(GetService<MonoService>()->OnUpdate, [this](float) { Refresh(); });
}

std::shared_ptr<SDL_Cursor> PointerCursor::Make(const std::string& picture, Vec2i hotspot) const {
    const Sprite* sprite = picture.empty() ? nullptr : _assets.FindSprite(picture);
    return sprite ? Window::MakeCursor(*sprite, hotspot) : nullptr;
}

void PointerCursor::Refresh() {
    const bool isHand = IsOverButton();
    if (std::exchange(_isHand, isHand) != isHand) Window::SetCursor(isHand ? _hand.get() : _arrow.get());
}

bool PointerCursor::IsOverButton() const {
    const SceneObject* object = _input.Hovered();
    // Plain buttons are shades behind popups and the like, which say nothing to a player.
    return object && (object->Get<ExtendedButton>() || object->Get<Toggle>()) &&
           object->Get<Selectable>()->IsInteractable();
}

}  // namespace vantrel
