#include "framework/content/asset_bundle_names.h"

#include <algorithm>
#include <vector>

#include "engine/base/lower_case.h"
#include "framework/core/debugger.h"

namespace vantrel {

AssetBundlesUtils::BundleNameParseResult AssetBundlesUtils::ValidateAssetBundleDirectoryName(
    const std::string& filePath) {
    if (!filePath.starts_with("Assets/AssetBundles")) return BundleNameParseResult::IsNotInAssetBundle;
    if (std::ranges::count(filePath, '/') < 3) {
        Debugger::LogError("not enough subdirs: " + filePath);
    } else if (filePath.substr(0, filePath.rfind('/')).find('_') != std::string::npos) {
        Debugger::LogError("Bundle path cannot contain \"_\" in the folder name: " + filePath);
    } else {
        return BundleNameParseResult::Ok;
    }
    return BundleNameParseResult::FailedPathValidation;
}

bool AssetBundlesUtils::TryParseAssetBundleName(const std::string& assetFilePath,
                                                std::string& assetBundleName) {
    assetBundleName.clear();
    if (ValidateAssetBundleDirectoryName(assetFilePath) != BundleNameParseResult::Ok) return false;
    std::vector<std::string> parts(1);
    for (const char c : LowerCase(assetFilePath)) {
        if (c == '/')
            parts.emplace_back();
        else
            parts.back() += c;
    }
    assetBundleName = parts[2] + (parts.size() > 4 ? "_" + parts[3] : "");
    return true;
}

}  // namespace vantrel
