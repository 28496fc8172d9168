#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/type_name.h"
#include "engine/records/json.h"
#include "framework/core/client_config.h"
#include "framework/core/config.h"
#include "framework/core/environment.h"

namespace vantrel {

class AssetSource;
class Preferences;

/// A configuration asset that this program asks for somewhere.
struct ConfigKind {
    std::string folder;  ///< empty: there is one for each environment
    std::string name;
    TypeGetter type;
    std::function<std::string(const std::string& text, std::string* error)> readAndWrite;  ///< JSON to JSON
};
/// All of these assets, for whoever checks the files.
std::vector<ConfigKind>& ConfigKinds();

/// Hands out the configuration assets by type and settles which environment this launch talks to.
class ConfigResolver {
public:
    /// `environment` replaces the one that the build was made for, for this run only.
    ConfigResolver(AssetSource& assets, const Preferences& preferences,
                   std::optional<Environment> environment = {});

    /// The asset of that type, looked up once. None when there is none.
    template <std::derived_from<BaseConfig> T>
    const T* GetConfig() {
        (void)_isKnown<T>;
        const auto known = _configs.find(typeid(T));
        if (known != _configs.end()) return static_cast<const T*>(known->second.get());
        auto config = std::make_shared<T>();
        if (!Load("config", FolderOf<T>() + std::string(TypeName<T>()), TypeOf<T>(), config.get()))
            config = nullptr;
        _configs.emplace(typeid(T), config);
        return config.get();
    }

    /// The same with the usual values where there is no such asset.
    template <std::derived_from<BaseConfig> T>
    const T& GetConfigOrUsual() {
        static const T usual;
        const T* config = GetConfig<T>();
        return config ? *config : usual;
    }

    /// Changes the values that the text names, for this run. False when it makes no sense or there is no such
    /// asset.
    template <std::derived_from<BaseConfig> T>
    bool LoadFromJson(const std::string& json) {
        T* config = const_cast<T*>(GetConfig<T>());
        return config && FromJson(json, *config);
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
    /// Whether this run is for those who test the game. Players have production.
    bool IsForTesters() const { return _environment != Environment::production; }

private:
    /// The folder that the asset's base says; empty for that of the environment.
    template <class T>
    static std::string CommonFolderOf() {
        if constexpr (std::derived_from<T, BaseFeatureConfig>) return "FeatureConfigs/";
        if constexpr (std::derived_from<T, BaseCommonServiceConfig>) return "Common/";
        if constexpr (std::derived_from<T, EditorDomainConfig>) return "EditorConfig/";
        return {};
    }
    template <class T>
    std::string FolderOf() const {
        const std::string common = CommonFolderOf<T>();
        return common.empty() ? EnvironmentName(_environment) + "/" : common;
    }
    template <class T>
    static inline const bool _isKnown = [] {
        ConfigKinds().push_back({CommonFolderOf<T>(), std::string(TypeName<T>()), &TypeOf<T>,
                                 [](const std::string& text, std::string* error) {
                                     T config;
                                     return FromJson(text, config, error) ? ToJson(config) : std::string();
                                 }});
        return true;
    }();
    bool Load(const std::string& kind, const std::string& path, const TypeInfo& type, void* config) const;

    AssetSource& _assets;
    vantrel::ClientConfig _clientConfig;
    vantrel::EnvironmentConfig _environmentConfig;
    vantrel::Environment _environment;
    std::map<std::type_index, std::shared_ptr<const void>> _configs;
};

}  // namespace vantrel
