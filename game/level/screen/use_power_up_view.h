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

private:
    Ref<SceneObject> _holeRectTransform;
    Ref<Label> _text;

    BOOST_DESCRIBE_CLASS(UsePowerUpView, (Component), (), (), (_holeRectTransform, _text))
};

}  // namespace vantrel
