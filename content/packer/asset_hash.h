#pragma once

#include <filesystem>
#include <string>

namespace vantrel {

/// Tells whether an asset has changed: itself, what lies beside it as ".meta", or a version that may read it
/// in another way.
struct AssetHashGenerator {
    std::filesystem::path content;
    std::string clientVersion, bundlesVersion;

    /// 32 hexadecimal digits. Throws for a file that can't be read.
    std::string GenerateAssetHash(const std::string& assetPath) const;
};

}  // namespace vantrel
