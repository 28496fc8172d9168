#pragma once

#include <string>
#include <typeindex>

namespace vantrel {

/// The class of the controller that has last taken a view of this class; empty for none.
std::string ControllerClassOf(std::type_index view);

}  // namespace vantrel
