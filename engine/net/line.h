#pragma once

#include <curl/curl.h>

#include <string>

namespace vantrel {

/// What holds for every line that the game opens.
///
/// Nobody waits for a name server that keeps silent: the frame in which a request is given up would stand still
/// until it answers. And this machine is spoken to directly, also where a proxy is named for the world outside:
/// that can't reach what only listens here, and the keys in such addresses are not for it.
void PrepareLine(CURL* handle, const std::string& url);

}  // namespace vantrel
