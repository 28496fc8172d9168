#pragma once

#include <curl/curl.h>

#include <string>

namespace vantrel {

/// Speaks to this machine directly, also where a proxy is named for the world outside: that can't reach what
/// only listens here, and the keys in such addresses are not for it. Other addresses go the usual way.
void SkipProxyWithinMachine(CURL* handle, const std::string& url);

}  // namespace vantrel
