/*
 * Finds one device fact for an event by looking the key up in a table of small readers and running
 * the match against the device service. The timestamp takes another path, since it comes from the
 * clock of MonoService. An unknown key or a missing service ends in an empty Value instead of an
 * error.
 */
#include "framework/analytics/device_members.h"

#include <map>

#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/platform/device_service.h"

namespace vantrel {

Value GetDeviceMember(const ServiceResolver& services, std::string_view key) {
    using Read = Value (*)(DeviceService&);
    // Built once, at the first call. The lambdas capture nothing, which is what lets them convert
    // to the plain function pointer `Read`.
    static const std::map<std::string_view, Read> members = {
        {"app_seed", [](DeviceService& device) { return Value(device.AppSeed()); }},
        {"prob_new", [](DeviceService& device) { return Value(device.ProbablyNew()); }},
        {"local_player_id", [](DeviceService& device) { return Value(device.GetLocalPlayerID()); }},
        {"client_version", [](DeviceService& device) { return Value(device.ClientVersion()); }},
        {"platform_type", [](DeviceService& device) { return Value(EnumName(device.GetPlatformType())); }},
        {"device_model", [](DeviceService& device) { return Value(device.GetDevice().Model()); }},
        {"os_version", [](DeviceService& device) { return Value(device.GetDevice().SystemName()); }},
        {"processor_count", [](DeviceService& device) { return Value(device.GetDevice().ProcessorCount()); }},
        {"system_memory_size",
         [](DeviceService& device) { return Value(device.GetDevice().MemoryMegabytes()); }},
        {"total_allocated_memory",
         [](DeviceService& device) { return Value(device.GetDevice().UsedMemory()); }},
    };
    if (key == "timestamp") {
        const auto* mono = services.Find<MonoService>();
        return mono ? Value(mono->GetClock().UtcNow().time_since_epoch().count()) : Value();
    }
    const auto member = members.find(key);
    auto* device = services.Find<DeviceService>();
    // Both tests must precede the call, because neither a null service nor `end()` may be
    // dereferenced.
    return device && member != members.end() ? member->second(*device) : Value();
}

}  // namespace vantrel
