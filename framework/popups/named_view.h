#pragma once

#include <string>
#include <utility>

namespace vantrel {

/// The view of a popup that shares its controller with others. The makers know each of them by a name of its
/// own: that of its view, or of another popup that is the same to them.
struct NamedView {
    NamedView(const char* view) : NamedView(std::string(view)) {}
    NamedView(std::string view = {}, std::string name = {})
        : view(std::move(view)), name(name.empty() ? this->view : std::move(name)) {}

    std::string view, name;
};

}  // namespace vantrel
