#pragma once

#include <string_view>

#include "engine/records/value.h"

namespace vantrel {

class ServiceResolver;

/// The property of an event that the device or this installation gives; none for any other key.
Value GetDeviceProperty(const ServiceResolver& services, std::string_view key);

}  // namespace vantrel
