#pragma once

#include <curl/curl.h>

#include <string>

namespace vantrel {

/// Whether that is on this machine itself, which no proxy can reach.
bool IsLoopback(const std::string& url);

/// Sets what all connections of the game have in common. A request that is given up ends at once, even
/// during a DNS lookup. And no proxy is asked for what is on this machine; it should not see the keys
/// in such an address either.
void SetCurlOptions(CURL* handle, const std::string& url);

}  // namespace vantrel
