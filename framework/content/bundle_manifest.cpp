#include "framework/content/bundle_manifest.h"

#include <set>

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

#include "engine/base/contains.h"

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

ResultOf<BundleManifest> BundleManifest::DeSerializeBundleManifest(std::string_view bytes) {
    BundleManifest manifest;
    const auto fail = [](const std::string& why) {
        return ResultOf<BundleManifest>::Failure("Exception deserializing bundle manifest: " + why);
    };
    if (bytes.empty()) return ResultOf<BundleManifest>::Failure("Deserialize bundle manifest failed (null)");
    if (bytes.size() > MaxBytes) return fail("it is too long");
    if (!manifest._model.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
        return fail("it is damaged");
    if (manifest._model.bundlesmap().size() > MaxBundles) return fail("it names too many bundles");
    for (const auto& [name, bundle] : manifest._model.bundlesmap()) {
        if (!IsSafeName(name) || name != bundle.bundlename()) return fail("it names a bundle " + name);
        for (const std::string& needed : bundle.directdependencies()) {
            if (!IsSafeName(needed)) return fail("it names a bundle " + needed);
        }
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

std::string BundleManifest::GetBundleName(const std::string& cleanName) const {
    const auto bundle = _model.bundlenamesmap().find(cleanName);
    const bool isThere =
        bundle != _model.bundlenamesmap().end() && _model.bundlesmap().contains(bundle->second);
    return isThere ? bundle->second : std::string();
}

bool BundleManifest::IsDeferred(const std::string& bundleName) const {
    const auto bundle = _model.bundlesmap().find(bundleName);
    return bundle != _model.bundlesmap().end() &&
           bundle->second.state() == messages::BundleModel::RequireDownload;
}

std::vector<std::string> BundleManifest::GetAllDependencies(const std::string& bundleName) const {
    std::vector<std::string> order;
    std::set<std::string> visited;
    const auto visit = [&](const auto& self, const std::string& name) -> void {
        for (const std::string& needed : _model.bundlesmap().at(name).directdependencies()) {
            if (!_model.bundlesmap().contains(needed) || !visited.insert(needed).second) continue;
            order.push_back(needed);
            self(self, needed);
        }
    };
    if (!_model.bundlesmap().contains(bundleName)) return {};
    visit(visit, bundleName);
    if (!visited.contains(bundleName)) order.push_back(bundleName);
    return order;
}

std::string BundleManifest::GetVariant(const std::string& assetName,
                                       const std::vector<std::string>& suffixes) const {
    const auto& withVariants = _model.assetsvariantmap();
    if (Contains(withVariants, assetName)) {
        for (const std::string& suffix : suffixes) {
            if (AssetExists(assetName + suffix)) return assetName + suffix;
        }
    }
    return assetName;
}

}  // namespace vantrel
