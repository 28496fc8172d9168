#pragma once

#include <span>
#include <string_view>

namespace vantrel {

/// Of all the moments at which the phone may tremble, in the order of `VibrationTarget`.
std::span<const std::string_view> VibrationTargetNames();

}  // namespace vantrel
