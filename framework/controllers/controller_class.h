#pragma once

#include <string>

namespace vantrel {

class BaseView;

/// Which class of controller has last taken a view of this class; empty for none.
std::string ControllerClassOf(const BaseView& view);

}  // namespace vantrel
