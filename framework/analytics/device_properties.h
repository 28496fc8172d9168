#pragma once

#include <string_view>

#include "engine/records/value.h"

namespace vantrel {

class ServiceResolver;

/// What the device and this installation add to events under a key; none for any other key.
Value GetDeviceProperty(const ServiceResolver& services, std::string_view key);

}  // namespace vantrel
