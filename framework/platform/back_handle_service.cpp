#include "framework/platform/back_handle_service.h"

#include <algorithm>

#include "engine/input/input.h"
#include "framework/core/class_name.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

static bool IsAllowedOn(PlatformType platform, const BackHandleServiceConfig& config) {
    return config.IsOn() && std::ranges::any_of(config.AllowedPlatforms, [platform](PlatformType allowed) {
               return allowed == PlatformType::All || allowed == platform;
           });
}

void BackHandleService::Initialize() {
    const auto* config = Configs()->GetConfig<BackHandleServiceConfig>();
    const auto* device = Services()->Find<DeviceService>();
    const PlatformType platform = device ? device->CurrentPlatform() : PlatformType::Unknown;
    if (config && !IsAllowedOn(platform, *config)) return;
    if (auto* mono = GetService<MonoService>()) {
        _updates = mono->OnUpdate.Add([this](float) {
            if (_input.WentBack()) Press();
        });
    }
}

void BackHandleService::Register(IBackHandleFeatureListener& listener, BackHandlePriority priority) {
    const size_t count = _data.size();
    Unregister(listener);
    if (_data.size() < count)
        Debugger::LogError(
            "BackHandleService.Register: already registered such listener",
            "listener: " + ClassName(listener) + " priority: " + std::to_string(static_cast<int>(priority)));
    const auto place =
        std::ranges::find_if(_data, [&](const Data& data) { return data.priority >= priority; });
    _data.insert(place, {&listener, priority});
}

void BackHandleService::Unregister(IBackHandleFeatureListener& listener) {
    std::erase_if(_data, [&](const Data& data) { return data.listener == &listener; });
}

void BackHandleService::Press() {
    if (_input.Selected()) return _input.Select(nullptr);
    for (const Data& data : std::vector(_data)) {
        const bool isStillThere =
            std::ranges::any_of(_data, [&](const Data& other) { return other.listener == data.listener; });
        if (isStillThere && data.listener->OnBackButtonPressed() == BackHandleResult::Handled) return;
    }
}

void BackHandleService::Dispose() {
    _updates.End();
    BaseService::Dispose();
}

}  // namespace vantrel
