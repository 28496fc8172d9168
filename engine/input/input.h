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

/// Brings touches and keys to the components they are meant for. The run loop and tests feed it at the start
/// of a frame; places are in the world. Only components that are active hear of anything.
class Input {
public:
    explicit Input(DrawOrder& order) : _order(order) {}

    void PointerMoved(Scene& scene, Vec2 world);
    /// Updates what lies under a mouse that does not move, since things may come and go there. Comes once a
    /// frame.
    void PointerRests(Scene& scene);
    /// While one button is held, the others press nothing.
    void PointerDown(Scene& scene, Vec2 world, int button = 0);
    void PointerUp(Scene& scene, Vec2 world, int button = 0);
    /// Ends a press since another finger is about to come down there, or the mouse. Two thumbs tap in turn,
    /// and the second often lands before the first has left: a short press was a tap all the same, while a
    /// finger that rested does nothing. Two that land at once, but not both on something to press, are a
    /// pinch: neither of them clicks. What is taken as soon as a finger lands, such as a tile, is taken.
    void PointerReplaced(Scene& scene, Vec2 world);
    /// Ends a press without a click, since its own end will not come: the button was let go elsewhere.
    void PointerCancelled() {
        if (_isDown) EndPress({_position, {}, _button}, false);
    }
    /// Takes note that a finger has left the screen, or a mouse the window: it lies over nothing any more.
    void PointerLeft() {
        _isThere = false;
        MoveOver(nullptr, {_position, {}, 0});
    }
    void WheelTurned(Scene& scene, float steps);
    void BackPressed() { _wentBack = _hadInput = true; }
    /// Lets touches press nothing for a moment, since what lies under the finger has just changed: the second
    /// of two quick taps was not meant for that. A drag is no tap, and goes on.
    void Debounce(const Scene& scene);
    /// How long that lasts, in seconds.
    static constexpr float DebounceTime = 0.35f;
    /// Takes typed text, UTF-8: "\b" takes a character away, "\n" ends the line, and keys.h names the other
    /// keys.
    void TextEntered(std::string_view text);
    /// Takes a key that has gone down, or is held and writes the same again. Comes before the key's text.
    void KeyPressed(bool isRepeated) { _isRepeated = isRepeated; }
    /// Forgets what was true of the last frame. Comes before the first event of a frame.
    void StartFrame();

    // What has happened since the last frame.
    bool HasAnyInputBegan() const { return _wentDown; }
    bool HasWheelTurned() const { return _hasWheelTurned; }
    /// What a mouse lies over and could press.
    const SceneObject* Hovered() const { return _over.Get(); }
    /// Whether a finger lies on the screen, or a button is held.
    bool IsPointerDown() const { return _isDown; }
    bool HadAnyInput() const { return _hadInput; }
    bool WentBack() const { return _wentBack; }
    const std::string& EnteredText() const { return _enteredText; }
    /// The entered text without what held keys repeat.
    const std::string& PressedText() const { return _pressedText; }
    Vec2 PointerPosition() const { return _position; }
    /// The number of the click whose listeners are being called, 0 at any other time. It tells whether two
    /// calls come from the same tap.
    int Click() const { return _click; }

    /// The topmost element that would get a tap there, none where there is nothing to tap.
    Drawable* ElementAt(Scene& scene, Vec2 world);
    /// What would get a touch at the object's centre instead of the object or its parts; none where nothing
    /// does.
    SceneObject* CoverOf(Scene& scene, const SceneObject& object);
    /// Whether a touch at the object's centre would reach it or one of its parts.
    bool CanTouch(Scene& scene, const SceneObject& object);

    /// The object that gets typed text. A press anywhere clears it.
    SceneObject* Selected() const { return _selected.Get(); }
    void Select(SceneObject* object) { _selected = object; }

private:
    /// As `ElementAt`, but also finds elements that are deaf.
    Drawable* HitTest(Scene& scene, Vec2 world);
    /// The topmost element there, unless it is deaf or its groups are switched off.
    Drawable* TouchedAt(Scene& scene, Vec2 world);

    /// How far a finger may tremble before it drags, in world units.
    static constexpr float DragDistance = 0.25f;
    /// How long a finger lies on the screen at most when it taps, in seconds.
    static constexpr float TapTime = 0.3f;
    /// How long after each other the fingers of a pinch land at most.
    static constexpr float PinchTime = 0.1f;

    SceneObject* PressTarget(Drawable* element) const;
    void MoveOver(SceneObject* target, const PointerEvent& event);
    void TryDrag(const PointerEvent& event);
    void EndPress(const PointerEvent& event, bool isClick);

    DrawOrder& _order;
    Vec2 _position, _pressedAt;
    int _button = 0, _clicks = 0, _click = 0;
    bool _isThere = false, _isDown = false, _isDragging = false;
    bool _isPinch = false;  ///< what the second finger has begun
    Ref<SceneObject> _over, _touched, _pressed, _dragged, _selected;
    bool _wentDown = false, _hasWheelTurned = false, _hadInput = false, _wentBack = false;
    bool _isRepeated = false;
    double _debounceUntil = 0, _pressedSince = 0;  ///< in game time
    std::string _enteredText, _pressedText;
};

}  // namespace vantrel
