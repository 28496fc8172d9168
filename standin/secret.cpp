#include "standin/secret.h"

#include <random>

namespace vantrel {

std::string NewSecret() {
    static constexpr char letters[] = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    std::random_device chance;
    std::string secret(32, ' ');
    for (char& letter : secret) letter = letters[chance() % (sizeof letters - 1)];
    return secret;
}

}  // namespace vantrel
