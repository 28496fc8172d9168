/*
 * Settles the environment from the stored preference first and the build's value second; reading
 * and writing share one key, so a saved choice is found at the next start.
 */
#include "framework/core/environment.h"

#include "engine/base/log.h"
#include "engine/storage/preferences.h"
#include "framework/core/enum_names.h"

namespace vantrel {

static constexpr std::string_view PreferenceKey = "environment";

std::string EnvironmentName(Environment environment) { return std::string(EnumName(environment)); }

Environment GetEnvironment(const EnvironmentConfig& build, const Preferences& preferences) {
    const std::string stored = preferences.GetText(PreferenceKey);
    if (stored.empty()) return build._environment;
    // This short form is no member name, so the lookup below would reject it.
    if (stored == "dev") return Environment::development;
    if (const auto environment = EnumFromName<Environment>(stored)) return *environment;
    // Letter case counts, so a stored "QA" ends here and the build's value is used.
    LogError("[Config][Environment] Failed to parse environmentName " + stored);
    return build._environment;
}

void SetEnvironment(Environment environment, Preferences& preferences) {
    preferences.SetText(PreferenceKey, EnvironmentName(environment));
    preferences.Save();
}

}  // namespace vantrel
