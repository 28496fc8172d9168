#pragma once

#include <string>
#include <typeindex>

namespace vantrel {

/// Which class of controller has last taken a view of this class; empty for none.
std::string ControllerClassOf(std::type_index view);

}  // namespace vantrel
