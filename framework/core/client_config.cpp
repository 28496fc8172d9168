#include "framework/core/client_config.h"

#include <algorithm>
#include <cctype>

namespace vantrel {

bool ClientConfig::IsCustomBuild() const {
    std::string branch = _uniqueID;
    std::ranges::transform(branch, branch.begin(), [](unsigned char c) { return std::tolower(c); });
    return !branch.empty() && branch != "main" && !branch.starts_with("release");
}

}  // namespace vantrel
