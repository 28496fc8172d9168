#pragma once

#include <curl/curl.h>

#include <string>

namespace vantrel {

/// Sets what all connections of the game have in common. A request that is given up ends at once, even while
/// a name server keeps silent. And nothing on this machine is asked for through a proxy, which can't reach it
/// and should not see the keys in its address.
void PrepareLine(CURL* handle, const std::string& url);

}  // namespace vantrel
