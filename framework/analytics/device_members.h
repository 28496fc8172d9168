#pragma once

#include <string_view>

#include "engine/records/value.h"

namespace vantrel {

class ServiceResolver;

/// What the device and this installation add to events; none under any other key.
Value GetDeviceMember(const ServiceResolver& services, std::string_view key);

}  // namespace vantrel
