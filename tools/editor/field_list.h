#pragma once

#include <vector>

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "tools/editor/editor_fields.h"

namespace vantrel {

/// On the label of an input field: shows what is typed, and where the next letter goes.
class TypedText : public Component {
public:
    /// A click into the field empties it: for names and numbers, which are not mended but typed anew.
    bool StartsEmpty = false;

    void OnUpdate() override;

private:
    bool _wasEditing = false;

    BOOST_DESCRIBE_CLASS(TypedText, (Component), (), (), ())
};

/// Shows fields below each other and hands back what is changed: sliders with a number to type beside them,
/// switches, and texts. `Show` is not for the inside of a field's `Set`.
class FieldList {
public:
    explicit FieldList(SceneObject& container) : _container(container) {}

    void Show(std::vector<EditorField> fields);

private:
    struct Row {
        Ref<SceneObject> object;
        EditorField field;
        Subscriptions subscriptions;
    };

    void AddRow(EditorField field);
    void ShowValue(Row& row);

    Ref<SceneObject> _container;
    std::vector<std::unique_ptr<Row>> _rows;
    bool _isShowing = false;  ///< nobody has touched anything
};

}  // namespace vantrel
