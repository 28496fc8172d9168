#include "engine/net/curl_options.h"

#include <memory>

namespace vantrel {

bool IsLoopback(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), &curl_url_cleanup);
    char* host = nullptr;
    if (curl_url_set(address.get(), CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK ||
        curl_url_get(address.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) {
        return false;
    }
    const std::string name = host;
    curl_free(host);
    return name == "127.0.0.1" || name == "localhost";
}

void SetCurlOptions(CURL* handle, const std::string& url) {
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);
    if (IsLoopback(url)) curl_easy_setopt(handle, CURLOPT_NOPROXY, "*");
}

}  // namespace vantrel
