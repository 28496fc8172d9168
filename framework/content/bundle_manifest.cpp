#include "framework/content/bundle_manifest.h"

#include <algorithm>

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

namespace vantrel {

bool IsSafeName(const std::string& name) {
    return !name.empty() && name.find('/') == std::string::npos && name.find('\\') == std::string::npos &&
           name.find('\0') == std::string::npos && name.find("..") == std::string::npos;
}

std::string GetHashedName(const std::string& name, const std::string& hash) {
    return name + HashSeparator + hash;
}

std::string GetNameWithoutHash(const std::string& hashedName) {
    const size_t separator = hashedName.find(HashSeparator);
    return separator == 0 || separator == std::string::npos ? hashedName : hashedName.substr(0, separator);
}

ResultOf<BundleManifest> BundleManifest::Decode(std::string_view bytes) {
    BundleManifest manifest;
    if (bytes.empty()) return ResultOf<BundleManifest>::Failure("Deserialize bundle manifest failed (null)");
    if (!manifest._model.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
        return ResultOf<BundleManifest>::Failure("Exception deserializing bundle manifest: it is damaged");
    }
    for (const auto& [name, bundle] : manifest._model.bundlesmap()) {
        if (IsSafeName(name) && name == bundle.bundlename()) continue;
        return ResultOf<BundleManifest>::Failure(
            "Exception deserializing bundle manifest: it names a bundle " + name);
    }
    return ResultOf<BundleManifest>(std::move(manifest));
}

std::string BundleManifest::Encode() const {
    std::string bytes;
    {
        google::protobuf::io::StringOutputStream stream(&bytes);
        google::protobuf::io::CodedOutputStream coded(&stream);
        coded.SetSerializationDeterministic(true);  // otherwise equal manifests have their maps in any order
        _model.SerializeToCodedStream(&coded);
    }
    return bytes;
}

ResultOf<std::string> BundleManifest::GetContainingBundle(const std::string& assetName) const {
    using Failure = ResultOf<std::string>;
    if (assetName.empty()) return Failure::Failure("Asset name is not valid (null or empty): ");
    const auto asset = _model.assetsmap().find(assetName);
    if (asset == _model.assetsmap().end())
        return Failure::Failure("Asset does not exists in manifest: " + assetName);
    if (!_model.bundlesmap().contains(asset->second)) {
        return Failure::Failure("Bundle does not exists in manifest: " + asset->second);
    }
    return ResultOf<std::string>(asset->second);
}

std::vector<std::string> BundleManifest::GetAllDependencies(const std::string& bundleName) const {
    std::vector<std::string> order, visited;
    const auto visit = [&](const auto& self, const std::string& name) -> void {
        const auto bundle = _model.bundlesmap().find(name);
        if (bundle == _model.bundlesmap().end() || std::count(visited.begin(), visited.end(), name)) return;
        visited.push_back(name);
        for (const std::string& needed : bundle->second.directdependencies()) {
            const bool isNew = !std::count(visited.begin(), visited.end(), needed);
            if (isNew) order.push_back(needed);
            self(self, needed);
        }
    };
    visit(visit, bundleName);
    order.push_back(bundleName);
    return order;
}

std::string BundleManifest::GetVariant(const std::string& assetName,
                                       const std::vector<std::string>& suffixes) const {
    const auto& withVariants = _model.assetsvariantmap();
    if (std::find(withVariants.begin(), withVariants.end(), assetName) != withVariants.end()) {
        for (const std::string& suffix : suffixes) {
            if (AssetExists(assetName + suffix)) return assetName + suffix;
        }
    }
    return assetName;
}

}  // namespace vantrel
