#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "engine/records/type_info.h"

namespace vantrel {

// A bundle file: eight magic bytes, the length of the list of contents (32 bits, little-endian), that list as
// MessagePack, and the contents one after the other, each compressed with Zstandard or as it is.

inline constexpr char BundleMagic[9] = "VBUNDLE1";
/// The folder of the bundles that came with the game, beside the one without which it can't start.
inline constexpr char EmbeddedAssetsFolderName[] = "EmbeddedAssetBundles";

struct BundlePiece {
    uint64_t offset = 0;  ///< from the end of the list of contents
    uint64_t packedSize = 0;
    uint64_t size = 0;  ///< the same as `packedSize` for one that is not compressed
};
BOOST_DESCRIBE_STRUCT(BundlePiece, (), (offset, packedSize, size))

/// A page full of sprites.
struct BundlePicture : BundlePiece {
    int32_t width = 0, height = 0;
};
BOOST_DESCRIBE_STRUCT(BundlePicture, (BundlePiece), (width, height))

struct BundleSprite {
    std::string name;
    uint32_t picture = 0;
    std::vector<float> uv;       ///< left, top, right, bottom, 0 to 1
    std::vector<float> size;     ///< width, height in canvas units
    std::vector<float> visible;  ///< left, bottom, right, top of the part that the page holds, 0 to 1
    std::vector<float> border;   ///< left, bottom, right, top in canvas units; empty for none
};
BOOST_DESCRIBE_STRUCT(BundleSprite, (), (name, picture, uv, size, visible, border))

/// A text, a sound, a font …
struct BundleData : BundlePiece {
    std::string kind, name;
};
BOOST_DESCRIBE_STRUCT(BundleData, (BundlePiece), (kind, name))

struct BundleContents {
    std::vector<BundlePicture> pictures;
    std::vector<BundleSprite> sprites;
    std::vector<BundleData> data;

    static constexpr FieldNote fieldNotes[] = {{.field = "pictures", .most = 100'000},
                                               {.field = "sprites", .most = 100'000},
                                               {.field = "data", .most = 100'000}};
};
BOOST_DESCRIBE_STRUCT(BundleContents, (), (pictures, sprites, data))

}  // namespace vantrel
