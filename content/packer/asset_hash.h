#pragma once

#include <filesystem>
#include <string>

namespace vantrel {

/// Tells whether an asset has changed: the file itself, what lies beside it as ".meta", or the version that
/// reads it.
struct AssetHashGenerator {
    std::filesystem::path content;
    std::string clientVersion, bundlesVersion;

    /// The asset's hash, 32 hexadecimal digits. Throws for a file that can't be read.
    std::string GenerateAssetHash(const std::string& assetPath) const;
};

}  // namespace vantrel
