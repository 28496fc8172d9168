/*
 * Packs a dotted version into one string of digits and reads such a string back as a number.
 */
#include "framework/core/client_version_utils.h"

#include <charconv>

namespace vantrel::ClientVersionUtils {

std::string Version(const std::string& version) {
    std::string code, part;
    bool isFirst = true;
    // The added dot closes the last part, which would otherwise never be appended.
    for (const char c : version + ".") {
        if (c != '.') {
            part += c;
            continue;
        }
        // Padding keeps the order of versions: 1.10 gives "1010" and 1.9 gives "1009". Parts of
        // three or more characters stay whole.
        if (!isFirst && part.size() < 3) part.insert(0, 3 - part.size(), '0');
        code += part;
        part.clear();
        isFirst = false;
    }
    return code;
}

ResultOf<int> GetVersionCode(const std::string& version) {
    int code = 0;
    const char* end = version.data() + version.size();
    const auto [rest, error] = std::from_chars(version.data(), end, code);
    // The whole text has to be digits that fit an int. "1.2.3" stops at the dot and fails, as does
    // "3000000000".
    if (error == std::errc() && rest == end) return ResultOf<int>(code);
    return ResultOf<int>::Failure("Failed parsing version code: " + version);
}

}  // namespace vantrel::ClientVersionUtils
