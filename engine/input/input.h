#pragma once

#include <string>

#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/input/pointer_handler.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

class DrawOrder;
class Drawable;
class Scene;

/// Brings touches and keys to the components they are meant for. The run loop and tests feed it at the start of a frame;
/// places are in the world.
class Input {
public:
    explicit Input(DrawOrder& order) : _order(order) {}

    void PointerMoved(Scene& scene, Vec2 world);
    void PointerDown(Scene& scene, Vec2 world, int button = 0);
    void PointerUp(Scene& scene, Vec2 world, int button = 0);
    void BackPressed() { _wentBack = _hadInput = true; }
    void TextEntered(std::string text);
    /// Before the first event of a frame: forgets what was true of the last one.
    void StartFrame();

    // Asked by whoever needs to know, during the whole frame.
    bool WentDownAnywhere() const { return _wentDown; }
    bool HadAnyInput() const { return _hadInput; }
    bool WentBack() const { return _wentBack; }
    const std::string& EnteredText() const { return _enteredText; }
    Vec2 PointerPosition() const { return _position; }

    /// The topmost element that would get a touch there, none where there is nothing to touch.
    Drawable* ElementAt(Scene& scene, Vec2 world);

    /// Where typed text goes.
    SceneObject* Selected() const { return _selected.Get(); }
    void Select(SceneObject* object) { _selected = object; }

private:
    /// How far a finger may tremble before it drags, in world units.
    static constexpr float DragDistance = 0.25f;

    SceneObject* PressTarget(Drawable* element) const;
    void MoveOver(SceneObject* target, const PointerEvent& event);

    DrawOrder& _order;
    Vec2 _position, _pressedAt;
    bool _isDown = false, _isDragging = false;
    Ref<SceneObject> _over, _pressed, _dragged, _selected;
    bool _wentDown = false, _hadInput = false, _wentBack = false;
    std::string _enteredText;
};

}  // namespace vantrel
