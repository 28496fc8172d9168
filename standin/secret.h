#pragma once

#include <string>

namespace vantrel {

/// A new key that nobody can guess.
std::string NewSecret();

}  // namespace vantrel
