#include "framework/core/client_config.h"

#include <algorithm>
#include <cctype>

namespace vantrel {

bool ClientConfig::IsCustomBuild() const {
    std::string branch = _uniqueID;
    std::transform(branch.begin(), branch.end(), branch.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    return !branch.empty() && branch != "main" && !branch.starts_with("release");
}

std::string PaddedVersion(const std::string& version) {
    std::string code, part;
    bool isFirst = true;
    for (const char c : version + ".") {
        if (c != '.') {
            part += c;
            continue;
        }
        if (!isFirst && part.size() < 3) part.insert(0, 3 - part.size(), '0');
        code += part;
        part.clear();
        isFirst = false;
    }
    return code;
}

}  // namespace vantrel
