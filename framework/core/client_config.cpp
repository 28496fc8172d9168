/*
 * Tells custom builds from main and release builds by the branch name, whatever its letter case.
 */
#include "framework/core/client_config.h"

#include "engine/base/lower_case.h"

namespace vantrel {

bool ClientConfig::IsCustomBuild() const {
    const std::string branch = LowerCase(_uniqueID);
    // An empty name counts as not custom. "Release/2" is a release, "feature/main" is custom.
    return !branch.empty() && branch != "main" && !branch.starts_with("release");
}

}  // namespace vantrel
