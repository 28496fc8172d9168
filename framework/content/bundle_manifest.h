#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/class.hpp>

#include "engine/records/type_info.h"
#include "framework/core/result.h"
#include "messages/bundle_manifest.pb.h"

namespace vantrel {

/// The sign between a bundle's name and the hash of its content.
inline constexpr char HashSeparator = '~';

/// The little file that names the newest manifest.
struct BundlesManifestVersion {
    std::string ManifestHash;
    int BuildId = 0;
    std::string Ref;  ///< what it was built from, for people

    static constexpr FieldNote fieldNotes[] = {{"BuildId", AnyNumber}};

    bool operator==(const BundlesManifestVersion& other) const {
        return ManifestHash == other.ManifestHash && BuildId == other.BuildId;
    }
};
BOOST_DESCRIBE_STRUCT(BundlesManifestVersion, (), (ManifestHash, BuildId, Ref))

/// Knows where an asset lies and what must be here before it can be read.
class BundleManifest {
public:
    static constexpr size_t MaxBytes = 4 << 20, MaxBundles = 1000;

    /// Reads a manifest. Fails for bytes that are none or far too many, and for names that would lead out of
    /// the folder of bundles.
    static ResultOf<BundleManifest> DeSerializeBundleManifest(std::string_view bytes);
    std::string Encode() const;

    messages::BundleManifestModel& Model() { return _model; }
    const messages::BundleManifestModel& Model() const { return _model; }

    bool AssetExists(const std::string& assetName) const { return _model.assetsmap().contains(assetName); }
    /// The name, with its hash, of the bundle in which the asset lies.
    ResultOf<std::string> GetContainingBundle(const std::string& assetName) const;
    /// The name with its hash for a bundle's own name. Empty when there is none.
    std::string GetBundleName(const std::string& cleanName) const;
    /// Whether a bundle may come later, in the background; all others must be here before any of the content
    /// counts.
    bool IsDeferred(const std::string& bundleName) const;
    /// All dependencies of a bundle, and at last itself; each one once, also when they form a cycle.
    std::vector<std::string> GetAllDependencies(const std::string& bundleName) const;
    /// The asset as it was made for this screen, else the asset itself.
    std::string GetVariant(const std::string& assetName, const std::vector<std::string>& suffixes) const;

private:
    messages::BundleManifestModel _model;
};

/// Whether a name from outside is safe as a file name, without any path traversal.
bool IsSafeName(const std::string& name);

/// A bundle's name with its hash: "levels~3f…" for "levels".
std::string GetHashedName(const std::string& name, const std::string& hash);
std::string GetNameWithoutHash(const std::string& hashedName);

}  // namespace vantrel
