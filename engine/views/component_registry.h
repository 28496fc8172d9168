/*
 * Lets a component class be found by its name at run time. A later class of the same name takes
 * the earlier one's place.
 */
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

namespace vantrel {

/// The component classes that view files may name. Filled by functions such as `AddUiComponents`.
class ComponentRegistry {
public:
    using Fill = void (*)(std::vector<const ComponentClass*>&);

    void Add(Fill fill) {
        std::vector<const ComponentClass*> classes;
        fill(classes);
        Add(classes);
    }
    void Add(const std::vector<const ComponentClass*>& classes) {
        for (const ComponentClass* type : classes) _classes[type->name] = type;
    }
    const std::map<std::string_view, const ComponentClass*>& All() const { return _classes; }
    const ComponentClass* Find(std::string_view name) const {
        const auto found = _classes.find(name);
        return found == _classes.end() ? nullptr : found->second;
    }

private:
    // Holds pointers to the classes and views of their own names, and owns neither, so both must
    // outlive the registry.
    std::map<std::string_view, const ComponentClass*> _classes;
};

}  // namespace vantrel
