#pragma once

#include <string>

#include "engine/scene/links.h"
#include "engine/text/label.h"

namespace vantrel {

/// Lets the player touch nothing but a power-up that is new, and says what it does.
class UsePowerUpView : public Component {
public:
    void Show(const SceneObject& button, const std::string& text);
    void Hide() { Object().SetActive(false); }
    bool IsFor(const SceneObject& button) const { return _button.Get() == &button; }

    /// Keeps to the button, which moves when the window gets another shape: nothing else can be pressed.
    void OnLateUpdate() override;

private:
    Ref<SceneObject> _holeRectTransform;
    Ref<Label> _text;

    Ref<const SceneObject> _button;

    BOOST_DESCRIBE_CLASS(UsePowerUpView, (Component), (), (), (_holeRectTransform, _text))
};

}  // namespace vantrel
