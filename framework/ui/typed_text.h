#pragma once

#include "engine/scene/component.h"

namespace vantrel {

/// Shows what is typed and where the next letter goes, on the label of an input field.
class TypedText : public Component {
public:
    /// Whether a click into the field empties it: for names and numbers, which are not mended but typed anew.
    bool StartsEmpty = false;

    void OnUpdate() override;

private:
    bool _wasEditing = false;

    BOOST_DESCRIBE_CLASS(TypedText, (Component), (StartsEmpty), (), ())
};

}  // namespace vantrel
