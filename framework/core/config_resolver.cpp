/*
 * Fills the two root assets while the resolver is built, then settles the environment whose name
 * GetConfig may use as a folder. Both steps and later lookups read their JSON through Load.
 */
#include "framework/core/config_resolver.h"

#include "engine/bundles/asset_source.h"
#include "engine/records/each_field.h"
#include "framework/core/debugger.h"

namespace vantrel {

std::vector<ConfigKind>& ConfigKinds() {
    // Built on first use, because the _isKnown initialisers push into it during static
    // initialisation, whose order across source files is not fixed.
    static std::vector<ConfigKind> kinds;
    return kinds;
}

ConfigResolver::ConfigResolver(AssetSource& assets, const Preferences& preferences,
                               std::optional<vantrel::Environment> environment)
    : _assets(assets) {
    Load("config", "ClientConfig", TypeOf<vantrel::ClientConfig>(), &_clientConfig);
    Load("config", "EnvironmentConfig", TypeOf<vantrel::EnvironmentConfig>(), &_environmentConfig);
    // Must come before GetEnvironment, which falls back to this value; a valid stored preference
    // still wins.
    if (environment) _environmentConfig._environment = *environment;
    _environment = GetEnvironment(_environmentConfig, preferences);
}

bool ConfigResolver::Load(const std::string& kind, const std::string& path, const TypeInfo& type,
                          void* config) const {
    const std::string* text = _assets.FindData(kind, path);
    if (!text) return false;
    std::string faults;
    const bool isRead = ReadEachField(*text, type, config, &faults);
    if (!faults.empty()) Debugger::LogError("Failed loading " + kind + ": " + path, faults);
    return isRead;
}

}  // namespace vantrel
