#pragma once

#include <string>

namespace vantrel {

/// A new key that can't be guessed.
std::string NewSecret();

}  // namespace vantrel
