#include "engine/input/input.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/wheel_handler.h"
#include "engine/render/draw_groups.h"
#include "engine/render/draw_order.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

/// Whether one of the object's active components is such a handler and says yes.
template <class Handler, class Test>
bool HasActive(const SceneObject& object, Test&& test) {
    for (const auto& component : object.Components()) {
        if (!component->IsActive()) continue;
        const auto* handler = dynamic_cast<const Handler*>(component.get());
        if (handler && test(*handler)) return true;
    }
    return false;
}

/// The object itself or the nearest one above it that has such a component.
template <class Handler, class Test>
SceneObject* NearestWith(SceneObject* object, Test&& test) {
    while (object && !HasActive<Handler>(*object, test)) object = object->Parent();
    return object;
}

template <class Handler>
void Tell(const Ref<SceneObject>& target, void (Handler::*what)(const PointerEvent&),
          const PointerEvent& event) {
    if (!target) return;
    const auto handlers = target->GetAll<Handler>();
    for (Handler* handler : handlers) {
        // One of them may end the object or switch off the next.
        if (target && dynamic_cast<Component*>(handler)->IsActive())
            Guard("touch", [&] { (handler->*what)(event); });
    }
}

/// Whether it is shrunk to a line or a point: nobody sees it, and every place of the world would lie on it.
bool IsFlat(const SceneObject& object) {
    const Affine& world = object.World();
    return world.xAxis.x * world.yAxis.y == world.xAxis.y * world.yAxis.x;
}

double TimeIn(const Scene& scene) {
    const Clock* clock = scene.Engine().clock;
    return clock ? clock->Time() : 0;
}

}  // namespace

void Input::StartFrame() {
    _wentDown = _hasWheelTurned = _hadInput = _wentBack = false;
    _enteredText.clear();
    _pressedText.clear();
}

void Input::TextEntered(std::string_view text) {
    _enteredText += text;
    if (!_isRepeated) _pressedText += text;
    _hadInput = true;
}

Drawable* Input::HitTest(Scene& scene, Vec2 world) {
    _order.Refresh(scene);
    const auto keepsOut = [world](const ITouchFilter& filter) { return !filter.LetsTouch(world); };
    const auto& entries = _order.Entries();
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
        Drawable& drawable = *entry->drawable;
        SceneObject& object = drawable.Object();
        if (!drawable.TakesTouches() || IsFlat(object)) continue;
        if (!drawable.LocalBounds().Contains(object.ToLocal(world))) continue;
        if (!_order.BlocksTouches(*entry) || !_order.IsWithinClips(entry->clip, world)) continue;
        if (!NearestWith<ITouchFilter>(&object, keepsOut)) return &drawable;
    }
    return nullptr;
}

void Input::Debounce(const Scene& scene) { _debounceUntil = TimeIn(scene) + DebounceTime; }

Drawable* Input::ElementAt(Scene& scene, Vec2 world) {
    return TimeIn(scene) < _debounceUntil ? nullptr : TouchedAt(scene, world);
}

Drawable* Input::TouchedAt(Scene& scene, Vec2 world) {
    Drawable* element = HitTest(scene, world);
    if (!element || !CanvasGroup::LetsInteract(element->Object())) return nullptr;
    const auto isDeaf = [](const ITouchFilter& filter) { return filter.IsDeaf(); };
    return NearestWith<ITouchFilter>(&element->Object(), isDeaf) ? nullptr : element;
}

static Vec2 CenterOf(const SceneObject& object) {
    return object.Rect() ? object.Rect()->WorldCenter() : object.WorldPosition().XY();
}

bool Input::CanTouch(Scene& scene, const SceneObject& object) {
    return TouchedAt(scene, CenterOf(object)) && !CoverOf(scene, object);
}

SceneObject* Input::CoverOf(Scene& scene, const SceneObject& object) {
    const Drawable* element = HitTest(scene, CenterOf(object));
    if (!element) return nullptr;
    for (const SceneObject* part = &element->Object(); part; part = part->Parent()) {
        if (part == &object) return nullptr;
    }
    return &element->Object();
}

SceneObject* Input::PressTarget(Drawable* element) const {
    if (!element) return nullptr;
    return NearestWith<IPressHandler>(&element->Object(), [](const IPressHandler&) { return true; });
}

void Input::MoveOver(SceneObject* target, const PointerEvent& event) {
    if (_over == target) return;
    Tell(std::exchange(_over, Ref<SceneObject>(target)), &IPressHandler::OnPointerExit, event);
    Tell(_over, &IPressHandler::OnPointerEnter, event);
}

void Input::PointerRests(Scene& scene) {
    if (_isThere) MoveOver(PressTarget(ElementAt(scene, _position)), {_position, {}, _button});
}

void Input::PointerMoved(Scene& scene, Vec2 world) {
    _isThere = true;
    const PointerEvent event{world, world - _position, _button};
    if (event.delta == Vec2{}) return;
    _position = world;
    _hadInput = true;
    MoveOver(PressTarget(ElementAt(scene, world)), event);
    if (_isDown && !_isDragging) TryDrag(event);
    if (_isDragging) Tell(_dragged, &IDragHandler::OnDrag, event);
}

void Input::TryDrag(const PointerEvent& event) {
    const Vec2 way = event.world - _pressedAt;
    if (way.Length() <= DragDistance) return;
    const Ref<SceneObject> wanting =
        NearestWith<IDragHandler>(_touched.Get(), [way](const IDragHandler& h) { return h.WantsDrag(way); });
    if (!wanting) return;
    _isDragging = true;
    if (_pressed != wanting) Tell(std::exchange(_pressed, nullptr), &IPressHandler::OnPointerUp, event);
    // Until now the finger may have held a rolling list, which can lie inside the one that it drags.
    Tell(std::exchange(_dragged, wanting), &IDragHandler::OnEndDrag, event);
    Tell(_dragged, &IDragHandler::OnBeginDrag, event);
}

void Input::WheelTurned(Scene& scene, float steps) {
    _hasWheelTurned = _hadInput = true;
    const Drawable* element = _isDown ? nullptr : ElementAt(scene, _position);
    for (SceneObject* object = element ? &element->Object() : nullptr; object; object = object->Parent()) {
        for (IWheelHandler* handler : object->GetAll<IWheelHandler>()) {
            if (dynamic_cast<Component*>(handler)->IsActive() && handler->OnWheel(steps)) return;
        }
    }
}

void Input::PointerDown(Scene& scene, Vec2 world, int button) {
    PointerMoved(scene, world);
    _wentDown = _hadInput = true;
    const PointerEvent event{world, {}, button};
    if (_isDown && button != _button) return;
    PointerCancelled();
    Drawable* element = TouchedAt(scene, world);
    SceneObject* target = PressTarget(ElementAt(scene, world));
    const auto wantsIt = [button](const IPressHandler& handler) { return handler.WantsButton(button); };
    if (button != 0 && !(target && HasActive<IPressHandler>(*target, wantsIt))) return;
    _isDown = true;
    _button = button;
    _pressedAt = world;
    _pressedSince = TimeIn(scene);
    _touched = element ? &element->Object() : nullptr;
    _dragged = NearestWith<IDragHandler>(_touched.Get(),
                                         [](const IDragHandler& handler) { return handler.IsRolling(); });
    _pressed = _dragged ? nullptr : target;
    _selected = nullptr;
    MoveOver(_pressed.Get(), event);
    Tell(_pressed, &IPressHandler::OnPointerDown, event);
    Tell(_dragged, &IDragHandler::OnBeginDrag, event);
}

void Input::PointerUp(Scene& scene, Vec2 world, int button) {
    PointerMoved(scene, world);
    _hadInput = true;
    if (!_isDown || button != _button) return;
    EndPress({world, {}, button},
             !_isPinch && !_isDragging && _pressed && _pressed == PressTarget(ElementAt(scene, world)));
}

void Input::PointerReplaced(Scene& scene, Vec2 world) {
    const auto isAimedAt = [](SceneObject* target) {
        const auto isAny = [](const auto&) { return true; };
        const SceneObject* backdrop = NearestWith<IBackdrop>(target, isAny);
        // A shade's button is the shade itself. A backdrop that is pressed itself has others on it.
        return target && (!backdrop || (backdrop != target && HasActive<IPressHandler>(*backdrop, isAny)));
    };
    const double held = TimeIn(scene) - _pressedSince;
    const bool isPinch = _isDown && held <= PinchTime &&
                         !(isAimedAt(_pressed.Get()) && isAimedAt(PressTarget(ElementAt(scene, world))));
    if (_isDown && held <= TapTime && !isPinch) PointerUp(scene, _position, _button);
    PointerCancelled();
    _isPinch = isPinch;
}

void Input::EndPress(const PointerEvent& event, bool isClick) {
    _isDown = _isDragging = _isPinch = false;
    _button = 0;
    const Ref<SceneObject> pressed = std::exchange(_pressed, nullptr),
                           dragged = std::exchange(_dragged, nullptr);
    Tell(pressed, &IPressHandler::OnPointerUp, event);
    if (isClick) {
        _click = ++_clicks;
        Tell(pressed, &IPressHandler::OnPointerClick, event);
        _click = 0;
    }
    Tell(dragged, &IDragHandler::OnEndDrag, event);
}

}  // namespace vantrel
