#pragma once

#include <string>
#include <string_view>

#include "engine/base/event.h"
#include "engine/ui/selectable.h"

namespace vantrel {

/// Takes what is typed, from the click on it until the line ends or something else is pressed. It only keeps
/// the text; whoever shows it listens to `OnValueChanged`.
class InputField : public Selectable {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    /// Takes what is typed from now on, as after a click on it.
    void Focus();
    bool IsEditing() const { return _isEditing; }

    Event<const std::string&> OnValueChanged;
    Event<const std::string&> OnSubmit;  ///< the line was ended; `OnEndEdit` follows
    Event<const std::string&> OnEndEdit;

    void OnPointerClick(const PointerEvent& event) override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    /// The text after these keys, as far as the limit allows.
    std::string Typed(std::string text, std::string_view keys) const;
    void EndEdit();

    std::string _text;
    int _characterLimit = 0;  ///< 0 for none
    bool _isEditing = false;

    BOOST_DESCRIBE_CLASS(InputField, (Selectable), (), (), (_text, _characterLimit))
};

}  // namespace vantrel
