#include "framework/platform/feature_cache_service.h"

#include "engine/bundles/asset_source.h"
#include "engine/device/device.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/net/http_service.h"
#include "framework/platform/device_service.h"

namespace vantrel {

namespace {

/// Where the preferences keep the address from which the saved file came.
std::string PlayerPrefsKey(const std::string& name) { return name + "Version"; }

std::filesystem::path FeatureSaveFile(const Device& device, const std::string& name) {
    return device.DataFolder() / (name + ".bin");
}

}  // namespace

void FeatureCacheService::Initialize() {
    _forceEmbedded = Config().ForceEmbeddedForNewUsers && GetService<DeviceService>()->ProbablyNew();
}

void FeatureCacheService::Load(const std::string& name, const std::string& versionUrl, Read read,
                               Done onComplete) {
    if (versionUrl.empty()) Debugger::LogError("Versions URL is empty for " + name);
    const bool isUpdateAvailable =
        !versionUrl.empty() && versionUrl != _preferences.GetText(PlayerPrefsKey(name));
    if (isUpdateAvailable && !_forceEmbedded)
        return Download(name, versionUrl, std::move(read), std::move(onComplete));
    GetService<MonoService>()->WaitForUpdateFrames(
        1, [this, name, read = std::move(read), onComplete = std::move(onComplete)] {
            Report(onComplete, ReadLocal(name, read));
        });
}

/// If the download fails, so does the load: the saved copy is of another version.
void FeatureCacheService::Download(const std::string& name, const std::string& versionUrl, Read read,
                                   Done onComplete) {
    GetService<HTTPService>()->GetBytes(
        versionUrl,
        [this, name, versionUrl, read = std::move(read),
         onComplete = std::move(onComplete)](const APIResponse<std::string>& response) {
            Result result = Result::Failure("Failed to load feature data: " + name);
            if (response.Failed() || response.Data.empty()) {  // an empty message could be read
                result.AddMessage("[Service][FeatureCache] Failed to download data: " + name);
            } else if (!read(response.Data)) {
                result.AddMessage("[Service][FeatureCache] Failed to deserialize binary data for feature: " +
                                  name);
            } else {
                result = Result();
                if (WriteFile(FeatureSaveFile(_device, name), response.Data)) {
                    _preferences.SetText(PlayerPrefsKey(name), versionUrl);
                    _preferences.Save();
                }
            }
            Report(onComplete, result);
        },
        {.requestConfig = {}, .queryData = {}, .priority = RequestPriority::High, .progressCallback = {}});
}

Result FeatureCacheService::ReadLocal(const std::string& name, const Read& read) {
    if (!_forceEmbedded) {
        const auto stored = ReadFile(FeatureSaveFile(_device, name));
        if (stored && read(*stored)) return {};
        Debugger::LogError("[Service][FeatureCache] Failed loading cached data!" + name);
        _preferences.SetText(PlayerPrefsKey(name), "");  // the next load downloads it again
        _preferences.Save();
    }
    const std::string* embedded = _assets.FindData("features", name);
    if (embedded && read(*embedded)) return {};
    Result result = Result::Failure("Failed to load feature data: " + name);
    result.AddMessage("[Service][FeatureCache] Failed loading embedded data! " + name);
    return result;
}

}  // namespace vantrel
