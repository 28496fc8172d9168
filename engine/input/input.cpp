#include "engine/input/input.h"

#include "engine/base/log.h"
#include "engine/render/draw_order.h"

namespace vantrel {

namespace {

/// The object itself or the nearest one above it that has such a component.
template <class Handler>
SceneObject* NearestWith(SceneObject* object) {
    while (object && !object->Get<Handler>()) object = object->Parent();
    return object;
}

template <class Handler>
void Tell(const Ref<SceneObject>& target, void (Handler::*what)(const PointerEvent&), const PointerEvent& event) {
    if (!target) return;
    const auto components = target->GetAll<Handler>();
    for (Handler* handler : components) {
        if (target) Guard("touch", [&] { (handler->*what)(event); });
    }
}

}  // namespace

void Input::StartFrame() {
    _wentDown = _hadInput = _wentBack = false;
    _enteredText.clear();
}

void Input::TextEntered(std::string text) {
    _enteredText += text;
    _hadInput = true;
}

Drawable* Input::ElementAt(Scene& scene, Vec2 world) {
    _order.Refresh(scene);
    const auto& entries = _order.Entries();
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
        Drawable& drawable = *entry->drawable;
        if (!drawable.TakesTouches() || !drawable.LocalBounds().Contains(drawable.Object().ToLocal(world))) continue;
        if (!_order.BlocksTouches(*entry) || !_order.IsWithinClips(entry->clip, world)) continue;
        return &drawable;
    }
    return nullptr;
}

SceneObject* Input::PressTarget(Drawable* element) const {
    return element ? NearestWith<IPressHandler>(&element->Object()) : nullptr;
}

void Input::MoveOver(SceneObject* target, const PointerEvent& event) {
    if (_over == target) return;
    Tell(std::exchange(_over, Ref<SceneObject>(target)), &IPressHandler::OnPointerExit, event);
    Tell(_over, &IPressHandler::OnPointerEnter, event);
}

void Input::PointerMoved(Scene& scene, Vec2 world) {
    const PointerEvent event{world, world - _position, 0};
    if (event.delta == Vec2{}) return;
    _position = world;
    _hadInput = true;
    MoveOver(PressTarget(ElementAt(scene, world)), event);
    if (_isDown && !_isDragging && (world - _pressedAt).Length() > DragDistance) {
        _isDragging = true;
        Tell(_dragged, &IDragHandler::OnBeginDrag, event);
    }
    if (_isDragging) Tell(_dragged, &IDragHandler::OnDrag, event);
}

void Input::PointerDown(Scene& scene, Vec2 world, int button) {
    PointerMoved(scene, world);
    _wentDown = _hadInput = true;
    Drawable* element = ElementAt(scene, world);
    const PointerEvent event{world, {}, button};
    _isDown = true;
    _isDragging = false;
    _pressedAt = world;
    _pressed = PressTarget(element);
    _dragged = element ? NearestWith<IDragHandler>(&element->Object()) : nullptr;
    _selected = nullptr;
    MoveOver(_pressed.Get(), event);
    Tell(_pressed, &IPressHandler::OnPointerDown, event);
}

void Input::PointerUp(Scene& scene, Vec2 world, int button) {
    PointerMoved(scene, world);
    _hadInput = true;
    const PointerEvent event{world, {}, button};
    const bool wasDragging = std::exchange(_isDragging, false);
    _isDown = false;
    const Ref<SceneObject> pressed = std::exchange(_pressed, nullptr), dragged = std::exchange(_dragged, nullptr);
    Tell(pressed, &IPressHandler::OnPointerUp, event);
    if (wasDragging && dragged) {
        Tell(dragged, &IDragHandler::OnEndDrag, event);
    } else if (pressed && pressed == PressTarget(ElementAt(scene, world))) {
        Tell(pressed, &IPressHandler::OnPointerClick, event);
    }
}

}  // namespace vantrel
