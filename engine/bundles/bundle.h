#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "engine/bundles/bundle_file.h"

namespace vantrel {

/// An open bundle file. It stays mapped while anybody holds it; its pieces are unpacked when they are asked
/// for.
class Bundle {
public:
    /// Opens a file. None, with an error, when it is missing, truncated or of another kind.
    static std::shared_ptr<const Bundle> Open(const std::filesystem::path& file,
                                              std::string* error = nullptr);
    ~Bundle();
    Bundle(const Bundle&) = delete;

    const BundleContents& Contents() const { return _contents; }
    /// The contents of a piece. Empty, with a line in the log, when it is damaged.
    std::string Read(const BundlePiece& piece) const;

private:
    Bundle() = default;
    std::string Check();

    std::string _name;
    std::string_view _file;    ///< mapped
    std::string_view _pieces;  ///< the part behind the list of contents
    BundleContents _contents;
};

}  // namespace vantrel
