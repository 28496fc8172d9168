/*
 * Answers three separate questions that share no state: this machine's IPv4 address, whether an
 * address uses https or leads to this machine, and whether a request should be made to fail.
 */
#include "framework/net/network_utils.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <unistd.h>

#include <random>

namespace vantrel {

std::optional<std::string> NetworkUtils::IP() {
    char name[256] = "", text[INET_ADDRSTRLEN] = "";
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_family = AF_INET;
    if (gethostname(name, sizeof name - 1) != 0 || getaddrinfo(name, nullptr, &wanted, &found) != 0)
        return std::nullopt;
    // The cast holds because `wanted` admits AF_INET results alone. The text has to be written
    // before `freeaddrinfo`, which releases the address it is read from.
    inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(found->ai_addr)->sin_addr, text, sizeof text);
    freeaddrinfo(found);
    return text;
}

bool NetworkUtils::IsSecure(std::string_view address) {
    // "http://localhost:1@elsewhere" leads elsewhere.
    const bool isHere = address.starts_with("http://127.0.0.1:") || address.starts_with("http://localhost:");
    return address.starts_with("https://") || (isHere && address.find('@') == std::string_view::npos);
}

bool NetworkUtils::SimulatesFailure(float rate) {
    if (rate <= 0) return false;
    std::random_device chance;  // the game's own chance stays as it is
    // The draw runs from 0 up to 1, so a rate of 0.25 fails about one call in four.
    return std::uniform_real_distribution<float>()(chance) < rate;
}

}  // namespace vantrel
