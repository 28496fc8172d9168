#pragma once

#include <string>

namespace vantrel {

/// Which bundle an asset belongs to, by the folder that its author has put it into: "Assets/AssetBundles/UI/
/// Lobby/bg.png" belongs to "ui_lobby".
struct AssetBundlesUtils {
    enum class BundleNameParseResult { Ok = 0, IsNotInAssetBundle = 1, FailedPathValidation = 2 };

    static BundleNameParseResult ValidateAssetBundleDirectoryName(const std::string& filePath);
    /// Reads the name out of a path. False without a name for a path that is no good.
    static bool TryParseAssetBundleName(const std::string& assetFilePath, std::string& assetBundleName);
};

}  // namespace vantrel
