#pragma once

#include <map>
#include <string>

#include "engine/text/label.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// What a field of a view is to say or to do.
struct ContextFieldData {
    std::string Type;   ///< "text", the name of an action, or "reference"
    std::string Value;  ///< the text, the action's argument, or the key of another entry
    std::string SubValue, Text, ID;
};
BOOST_DESCRIBE_STRUCT(ContextFieldData, (), (Type, Value, SubValue, Text, ID))

/// The content of a view by the keys of its fields, for whoever knows it without knowing the view.
struct ContextData {
    std::map<std::string, ContextFieldData> Context;
    int InitialState = -1;  ///< of the view; below 0 it stays as it is
    std::string ReferenceType;

    static constexpr FieldNote fieldNotes[] = {{.field = "InitialState", .least = -1}};

    /// Lets each entry that refers to another one take its type and its value, in one pass.
    void ResolveReferences();
};
BOOST_DESCRIBE_STRUCT(ContextData, (), (Context, InitialState, ReferenceType))

/// A place below a view that takes its content by a key.
class ContextField : public Component {
public:
    const std::string& Key() const { return _key; }
    virtual void SetContext(BaseView& callerView, const ContextFieldData& data) = 0;

private:
    std::string _key;

    BOOST_DESCRIBE_CLASS(ContextField, (Component), (), (), (_key))
};

/// Fills the label on the same object.
class TextContextField : public ContextField {
public:
    void SetContext(BaseView& callerView, const ContextFieldData& data) override;

private:
    BOOST_DESCRIBE_CLASS(TextContextField, (ContextField), (), (), ())
};

/// A button that can take over an action with its argument and its caption.
class IActionButton {
public:
    virtual ~IActionButton() = default;
    virtual void SetContext(BaseView& callerView, const ContextFieldData& data, const std::string& key) = 0;
};

/// Gives such a button on the same object its action.
class ActionButtonContextField : public ContextField {
public:
    void SetContext(BaseView& callerView, const ContextFieldData& data) override;

private:
    BOOST_DESCRIBE_CLASS(ActionButtonContextField, (ContextField), (), (), ())
};

/// Checks that each field has a key of its own, and logs an error for each that has none.
void ValidateContextFields(const BaseView& view);

/// Fills the fields below a view that allows it. A broken field is reported, and the others are filled.
void InjectContext(BaseView& view, ContextData context);

}  // namespace vantrel
