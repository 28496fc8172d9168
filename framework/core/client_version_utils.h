#pragma once

#include <string>

#include "framework/core/result.h"

/// Versions such as "1.2.3" as numbers, so that they can be compared.
namespace vantrel::ClientVersionUtils {

/// Three digits for each part but the first: 1.2.3 gives "1002003".
std::string Version(const std::string& version);

/// The number that `Version` writes.
ResultOf<int> GetVersionCode(const std::string& version);

}  // namespace vantrel::ClientVersionUtils
