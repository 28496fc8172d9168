#pragma once

#include <span>
#include <string_view>

namespace vantrel {

/// The names of all moments at which the phone may vibrate, in the order of `VibrationTarget`.
std::span<const std::string_view> VibrationTargetNames();

}  // namespace vantrel
