#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class AssetSource;
class Device;
class Preferences;

struct FeatureCacheServiceConfig : BaseCommonServiceConfig {
    bool ForceEmbeddedForNewUsers = true;  ///< their first start shall not wait for a download
};
BOOST_DESCRIBE_STRUCT(FeatureCacheServiceConfig, (BaseCommonServiceConfig), (ForceEmbeddedForNewUsers))

/// Keeps what a feature has downloaded, and asks the server only when something new is published: each
/// publication has an address of its own. Without a download there is what came with the game.
class FeatureCacheService : public ConfiguredService<FeatureCacheServiceConfig> {
public:
    FeatureCacheService(AssetSource& assets, const Device& device, Preferences& preferences)
        : _assets(assets), _device(device), _preferences(preferences) {}

    /// Brings a feature's data. T is a message of Protocol Buffers. The answer comes in a later frame.
    template <class T>
    void Load(const std::string& featureName, const std::string& versionUrl,
              std::function<void(const ResultOf<T>&)> onComplete) {
        const auto data = std::make_shared<T>();
        Load(
            featureName, versionUrl,
            [data](const std::string& bytes) { return data->ParseFromString(bytes); },
            [data, onComplete = std::move(onComplete)](const Result& result) {
                onComplete(ResultOf<T>(result, result.Success() ? std::move(*data) : T()));
            });
    }
    /// Lets only what came with the game count from now on.
    void ForceEmbedded(bool isForced) { _forceEmbedded = isForced; }

protected:
    void Initialize() override;

private:
    /// Reads the bytes. False when they make no sense.
    using Read = std::function<bool(const std::string& bytes)>;

    void Load(const std::string& name, const std::string& versionUrl, Read read, Done onComplete);
    void Download(const std::string& name, const std::string& versionUrl, Read read, Done onComplete);
    Result ReadLocal(const std::string& name, const Read& read);

    AssetSource& _assets;
    const Device& _device;
    Preferences& _preferences;
    bool _forceEmbedded = false;
};

}  // namespace vantrel
