#include "content/packer/asset_hash.h"

#include <stdexcept>

#include "engine/base/md5.h"
#include "engine/bundles/bundle_file.h"
#include "engine/storage/files.h"

namespace vantrel {

std::string AssetHashGenerator::GenerateAssetHash(const std::string& assetPath) const {
    const auto asset = ReadFile(content / assetPath), about = ReadFile(content / (assetPath + ".meta"));
    if (!asset) throw std::runtime_error("can't read " + assetPath);
    return Md5(assetPath + *asset + BundleMagic + clientVersion + bundlesVersion + about.value_or(""));
}

}  // namespace vantrel
