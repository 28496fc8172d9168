#pragma once

#include <string>
#include <string_view>

#include "engine/bundles/bundle_file.h"

namespace vantrel {

/// Puts a bundle together. Equal contents give equal bytes.
class BundleWriter {
public:
    /// Adds a picture of four bytes a pixel, and gives its number for the sprites on it.
    uint32_t AddPicture(int width, int height, std::string_view pixels);
    void AddSprite(BundleSprite sprite) { _contents.sprites.push_back(std::move(sprite)); }
    void AddData(std::string kind, std::string name, std::string_view bytes);

    const BundleContents& Contents() const { return _contents; }
    std::string Finish() const;

private:
    void AddPiece(BundlePiece& piece, std::string_view bytes);

    BundleContents _contents;
    std::string _pieces;
};

}  // namespace vantrel
