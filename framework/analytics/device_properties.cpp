/*
 * Looks up one event property by its key. Two keys are answered first, from the clock and from the
 * attribution service; the rest go through a table of readers that run at the moment of the
 * request. Whatever has no reader, or lacks the service it depends on, comes back as an empty
 * Value. Nothing read is kept here except the process-wide id, a local static that outlives the
 * services.
 */
#include "framework/analytics/device_properties.h"

#include <map>

#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/device/machine.h"
#include "engine/render/graphics.h"
#include "framework/attribution/apps_flyer_service.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/platform/device_service.h"

namespace vantrel {

Value GetDeviceProperty(const ServiceResolver& services, std::string_view key) {
    using Read = Value (*)(DeviceService&);
    // Readers that ignore their argument, such as the one for `processor_type`, still need a
    // DeviceService: the lookup at the end runs no reader without one.
    static const std::map<std::string_view, Read> properties = {
        {"app_seed", [](DeviceService& device) { return Value(device.AppSeed()); }},
        {"prob_new", [](DeviceService& device) { return Value(device.ProbablyNew()); }},
        {"local_player_id", [](DeviceService& device) { return Value(device.GetLocalPlayerID()); }},
        {"client_version", [](DeviceService& device) { return Value(device.ClientVersion()); }},
        {"platform_type", [](DeviceService& device) { return Value(EnumName(device.GetPlatformType())); }},
        {"device_model", [](DeviceService& device) { return Value(device.GetDevice().Model()); }},
        {"os_version", [](DeviceService& device) { return Value(device.GetDevice().OsVersion()); }},
        {"processor_count", [](DeviceService& device) { return Value(device.GetDevice().ProcessorCount()); }},
        {"system_memory_size",
         [](DeviceService& device) { return Value(device.GetDevice().GetSystemMemorySize()); }},
        {"total_allocated_memory",
         [](DeviceService& device) { return Value(device.GetDevice().TotalAllocatedMemory()); }},
        {"global_app_seed",
         [](DeviceService&) {
             // Made when this key is first asked for, not at program start. The initialisation of
             // a local static runs once even if several threads get here together.
             static const std::string ofThisProcess = NewGuid();  // a restart within it keeps it
             return Value(ofThisProcess);
         }},
        {"processor_type", [](DeviceService&) { return Value(ProcessorName()); }},
        {"processor_frequency", [](DeviceService&) { return Value(ProcessorMegahertz()); }},
        {"device_name", [](DeviceService&) { return Value(DeviceName()); }},
        {"os_type", [](DeviceService& device) { return Value(device.GetDevice().OsType()); }},
        {"graphics_device_vendor", [](DeviceService&) { return Value(ReadGraphics().vendor); }},
        {"graphics_memory_size", [](DeviceService&) { return Value(ReadGraphics().memoryMegabytes); }},
        {"support_etc2_texture", [](DeviceService&) { return Value(ReadGraphics().supportsEtc2); }},
        {"support_astc_texture", [](DeviceService&) { return Value(ReadGraphics().supportsAstc); }},
        {"mono_heap_size", [](DeviceService&) { return Value(ReadMemoryUse().totalReservedMemory); }},
        {"mono_used_size", [](DeviceService&) { return Value(ReadMemoryUse().used); }},
        {"temp_allocator_size", [](DeviceService&) { return Value(ReadMemoryUse().tempAllocatorSize); }},
        {"total_reserved_memory", [](DeviceService&) { return Value(ReadMemoryUse().totalReservedMemory); }},
        {"total_unused_reserved_memory",
         [](DeviceService&) { return Value(ReadMemoryUse().totalUnusedReservedMemory); }},
    };
    // Tested before the table, so it works without a DeviceService. The number counts ticks of
    // whatever duration the clock's time point uses.
    if (key == "timestamp") {
        const auto* mono = services.Find<MonoService>();
        return mono ? Value(mono->GetClock().UtcNow().time_since_epoch().count()) : Value();
    }
    // Three outcomes: none without the service, an empty text while the service is not
    // initialised, and after that the SDK's id, which is empty for as long as it is unknown.
    if (key == "af_id") {
        const auto* attribution = services.Find<AppsFlyerService>();
        return attribution ? Value(attribution->AppsFlyerId()) : Value();
    }
    const auto property = properties.find(key);
    auto* device = services.Find<DeviceService>();
    return device && property != properties.end() ? property->second(*device) : Value();
}

}  // namespace vantrel
