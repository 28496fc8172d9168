#pragma once

#include <concepts>
#include <map>
#include <memory>
#include <string>
#include <typeindex>

#include "engine/base/type_name.h"
#include "engine/records/json.h"
#include "framework/core/client_config.h"
#include "framework/core/config.h"
#include "framework/core/environment.h"

namespace vantrel {

class AssetSource;
class Preferences;

/// Hands out the configuration assets by type and settles which environment this launch talks to.
class ConfigResolver {
public:
    /// `environment` replaces the one that the build was made for, for this run only.
    ConfigResolver(AssetSource& assets, const Preferences& preferences,
                   std::optional<Environment> environment = {});

    /// None when there is no such asset. Looked up once.
    template <std::derived_from<BaseConfig> T>
    const T* GetConfig() {
        const auto known = _configs.find(typeid(T));
        if (known != _configs.end()) return static_cast<const T*>(known->second.get());
        auto config = std::make_shared<T>();
        if (!Load("config", FolderOf<T>() + std::string(TypeName<T>()), TypeOf<T>(), config.get()))
            config = nullptr;
        _configs.emplace(typeid(T), config);
        return config.get();
    }

    /// Any other record that came with the game. What is not there keeps its defaults.
    template <class T>
    T Read(const std::string& kind, const std::string& name) const {
        T record;
        Load(kind, name, TypeOf<T>(), &record);
        return record;
    }

    const vantrel::ClientConfig& ClientConfig() const { return _clientConfig; }
    const vantrel::EnvironmentConfig& EnvironmentConfig() const { return _environmentConfig; }
    vantrel::Environment Environment() const { return _environment; }
    /// Whether the build was made for anything but production; what a developer has chosen later does not
    /// count.
    bool IsDebug() const { return _environmentConfig._environment != Environment::production; }

private:
    template <class T>
    std::string FolderOf() const {
        if constexpr (std::derived_from<T, BaseFeatureConfig>) return "FeatureConfigs/";
        if constexpr (std::derived_from<T, BaseCommonServiceConfig>) return "Common/";
        if constexpr (std::derived_from<T, EditorDomainConfig>) return "EditorConfig/";
        return EnvironmentName(_environment) + "/";
    }
    bool Load(const std::string& kind, const std::string& path, const TypeInfo& type, void* config) const;

    AssetSource& _assets;
    vantrel::ClientConfig _clientConfig;
    vantrel::EnvironmentConfig _environmentConfig;
    vantrel::Environment _environment;
    std::map<std::type_index, std::shared_ptr<const void>> _configs;
};

}  // namespace vantrel
