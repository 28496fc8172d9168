/*
 * Collects pictures, sprites and data in memory and joins them into the bytes that `Bundle` reads.
 * Each picture or data entry passes through `AddPiece`, which appends its bytes to `_pieces` and
 * notes their place, before it goes on the list.
 */
#include "engine/bundles/bundle_writer.h"

#include <zstd.h>

#include "engine/records/message_pack.h"

namespace vantrel {

void BundleWriter::AddPiece(BundlePiece& piece, std::string_view bytes) {
    std::string packed(ZSTD_compressBound(bytes.size()), '\0');
    const size_t size = ZSTD_compress(packed.data(), packed.size(), bytes.data(), bytes.size(), /*level=*/6);
    // Compression has to save more than a tenth: 5000 bytes must shrink below 4500. So
    // `packedSize` equals `size` only for pieces stored as they are, which `Bundle::Read` depends
    // on.
    const bool isWorthIt = !ZSTD_isError(size) && size < bytes.size() * 9 / 10;
    piece.offset = _pieces.size();
    piece.size = bytes.size();
    piece.packedSize = isWorthIt ? size : bytes.size();
    _pieces += isWorthIt ? std::string_view(packed).substr(0, size) : bytes;
}

uint32_t BundleWriter::AddPicture(int width, int height, std::string_view pixels) {
    BundlePicture picture;
    picture.width = width;
    picture.height = height;
    AddPiece(picture, pixels);
    _contents.pictures.push_back(picture);
    return static_cast<uint32_t>(_contents.pictures.size() - 1);
}

void BundleWriter::AddData(std::string kind, std::string name, std::string_view bytes) {
    BundleData data;
    data.kind = std::move(kind);
    data.name = std::move(name);
    AddPiece(data, bytes);
    _contents.data.push_back(std::move(data));
}

// Offsets count from the end of the list, so its length doesn't change them.
std::string BundleWriter::Finish() const {
    const std::string list = ToMessagePack(_contents);
    const auto listSize = static_cast<uint32_t>(list.size());
    std::string file(BundleMagic);
    file.append(reinterpret_cast<const char*>(&listSize), sizeof listSize);
    return file + list + _pieces;
}

}  // namespace vantrel
