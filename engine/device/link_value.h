#pragma once

#include <string>
#include <string_view>

namespace vantrel {

/// What an address says for that name behind its "?", decoded. Several values are joined by commas; empty
/// without any.
std::string LinkValue(std::string_view address, std::string_view name);

}  // namespace vantrel
