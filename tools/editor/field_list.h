#pragma once

#include <vector>

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"
#include "tools/editor/editor_fields.h"

namespace vantrel {

/// Shows fields below each other and hands back what is changed: sliders with a number to type beside them,
/// switches, and texts. `Show` is not for the inside of a field's `Set`.
class FieldList {
public:
    explicit FieldList(SceneObject& container) : _container(container) {}

    void Show(std::vector<EditorField> fields);
    /// What is said of the field at this place of the world; empty where there is none, or nothing to say.
    std::string HelpAt(Vec2 world) const;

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
    bool _isShowing = false;  ///< a value that changes meanwhile is not the author's edit
};

}  // namespace vantrel
