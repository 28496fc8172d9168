#include "framework/platform/device_service.h"

#include <random>

#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/storage/preferences.h"
#include "framework/core/client_config.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

namespace {

constexpr std::string_view ProbablyNewKey = "probably_new", LocalPlayerIdKey = "local_player_ID_v2";

}  // namespace

std::string NewGuid() {
    static std::random_device chance;  // identifiers are no part of the game's own chance
    std::string guid;
    for (const int length : {8, 4, 4, 4, 12}) {
        if (!guid.empty()) guid += '-';
        for (int i = 0; i < length; ++i) guid += "0123456789abcdef"[chance() & 15];
    }
    guid[14] = '4';  // a random one
    guid[19] = "89ab"[static_cast<size_t>(guid[19]) & 3];
    return guid;
}

DeviceService::DeviceService(Device& device, Preferences& preferences, const Clock& clock,
                             std::string appSeed)
    : _device(device), _preferences(preferences), _clock(clock), _appSeed(std::move(appSeed)) {}

void DeviceService::Initialize() {
    _probablyNew = _preferences.GetInt(ProbablyNewKey) == 0;
    if (_probablyNew) {
        _preferences.SetInt(ProbablyNewKey, 1);
        _preferences.Save();
    }
    GetLocalPlayerID();
    if (Config().BlockScreenSleep) _device.KeepAwake(true);
    _lowMemory = _device.OnLowMemory.Add([this] {
        const auto* flags = GetService<ABTestingService>();
        if (!Config().SendLowMemory && !(flags && flags->FlagEnabled("send_low_memory_error", false))) return;
        Debugger::LogError("Low memory alert!", "Used memory: " + std::to_string(_device.UsedMemory()));
    });
}

PlatformAppType DeviceService::GetPlatformType() const {
    const auto* build = Configs() ? Configs()->GetConfig<AndroidBaseConfig>() : nullptr;
    return build && build->IsAmazon ? PlatformAppType::Amazon : PlatformAppType::Android;
}

std::string DeviceService::ClientVersion() const { return PaddedVersion(_device.ApplicationVersion()); }

std::string DeviceService::GetLocalPlayerID() {
    if (!_localPlayerID.empty()) return _localPlayerID;
    _localPlayerID = _preferences.GetText(LocalPlayerIdKey);
    if (_localPlayerID.empty()) {
        _localPlayerID = NewGuid() + "_" + ClientVersion() + "_" + std::string(EnumName(GetPlatformType())) +
                         "_" + std::to_string(_clock.UtcNow().time_since_epoch().count());
        _preferences.SetText(LocalPlayerIdKey, _localPlayerID);
        _preferences.Save();
    }
    return _localPlayerID;
}

void DeviceService::RequestAdvertisingIdentifier(std::function<void(const ResultOf<std::string>&)> callback) {
    if (auto* hub = GetService<MonoService>()) {
        hub->WaitForUpdateFrames(1, [callback = std::move(callback)] { callback(ResultOf<std::string>()); });
    } else {
        callback(ResultOf<std::string>());
    }
}

void DeviceService::OpenAppStore(Done callback) {
    const std::string& link =
        GetPlatformType() == PlatformAppType::Amazon ? Config().amazonMarketLink : Config().playMarketLink;
    const bool isOpen = !link.empty() && _device.OpenUrl(link);
    Report(callback, isOpen ? Result() : Result::Failure("there is no store"));
}

void DeviceService::Dispose() {
    _lowMemory.End();
    BaseService::Dispose();
}

}  // namespace vantrel
