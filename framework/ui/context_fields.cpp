#include "framework/ui/context_fields.h"

#include <set>

#include "framework/core/debugger.h"

namespace vantrel {

void ContextData::ResolveReferences() {
    for (auto& [key, data] : Context) {
        const auto other = data.Type == "reference" ? Context.find(data.Value) : Context.end();
        if (other == Context.end()) continue;
        // The entry may refer to itself.
        const auto [type, value] = std::pair(other->second.Type, other->second.Value);
        data.Type = type;
        data.Value = value;
    }
}

void TextContextField::SetContext(BaseView&, const ContextFieldData& data) {
    if (auto* label = Object().Get<Label>()) label->SetText(data.Value);
}

void ActionButtonContextField::SetContext(BaseView& callerView, const ContextFieldData& data) {
    if (auto* button = Object().Get<IActionButton>()) button->SetContext(callerView, data, Key());
}

void ValidateContextFields(const BaseView& view) {
    std::set<std::string> keys;
    for (const ContextField* field : view.Object().GetAllBelow<ContextField>()) {
        if (field->Key().empty())
            Debugger::LogError("ContextField key is NULL or empty", field->Object().Name());
        else if (!keys.insert(field->Key()).second)
            Debugger::LogError("same context field key: '" + field->Key() + "'", field->Object().Name());
    }
}

void InjectContext(BaseView& view, ContextData context) {
    if (!view.EnableContext())
        return Debugger::LogError("Cannot inject context because it's disabled", view.Object().Name());
    context.ResolveReferences();
    if (context.InitialState >= 0) view.SetState(context.InitialState);
    ValidateContextFields(view);
    for (ContextField* field : view.Object().GetAllBelow<ContextField>()) {
        const auto found = context.Context.find(field->Key());
        if (found == context.Context.end()) continue;
        try {
            field->SetContext(view, found->second);
        } catch (const std::exception& failure) {
            Debugger::LogError(std::string("Error during set CONTEXT FIELD") + failure.what());
        }
    }
}

}  // namespace vantrel
