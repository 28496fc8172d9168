#include "content/packer/asset_hash.h"

#include <openssl/evp.h>

#include <stdexcept>

#include "engine/bundles/bundle_file.h"
#include "engine/storage/files.h"

namespace vantrel {

std::string AssetHashGenerator::GenerateAssetHash(const std::string& assetPath) const {
    const auto asset = ReadFile(content / assetPath), about = ReadFile(content / (assetPath + ".meta"));
    if (!asset) throw std::runtime_error("can't read " + assetPath);
    const std::string all =
        assetPath + *asset + BundleMark + clientVersion + bundlesVersion + about.value_or("");
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(all.data(), all.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("can't hash " + assetPath);
    std::string text;
    for (unsigned i = 0; i < size; ++i) {
        for (const int digit : {digest[i] >> 4, digest[i] & 15}) text += "0123456789abcdef"[digit];
    }
    return text;
}

}  // namespace vantrel
