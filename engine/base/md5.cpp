/*
 * Lets OpenSSL compute the digest in one call and spells it in small hexadecimal digits.
 */
#include "engine/base/md5.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace vantrel {

std::string Md5(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("this machine has no MD5");
    std::string text;
    for (unsigned i = 0; i < size; ++i) {
        // The high half comes first, so the byte 0x3f becomes "3f".
        for (const int digit : {digest[i] >> 4, digest[i] & 15}) text += "0123456789abcdef"[digit];
    }
    return text;
}

}  // namespace vantrel
