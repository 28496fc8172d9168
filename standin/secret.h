#pragma once

#include <string>

namespace vantrel {

/// Nobody guesses it.
std::string NewSecret();

}  // namespace vantrel
