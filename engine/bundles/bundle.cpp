/*
 * Maps a bundle file read-only, checks its list of contents once, and unpacks single pieces when
 * they are asked for. `Open` does the mapping and hands over to `Check`, which fills `_contents`
 * and `_pieces`; no bundle reaches a caller before that has passed. `Read` relies on these checks
 * for its bounds. `_file` and `_pieces` are views into the mapping, which lasts until the
 * destructor, while `Read` gives copies that may outlive it.
 */
#include "engine/bundles/bundle.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zstd.h>

#include <cerrno>
#include <cstring>

#include "engine/base/log.h"
#include "engine/records/message_pack.h"

namespace vantrel {

// `Read` allocates the unpacked size before it unpacks, so these limits bound what a wrong number
// in the list can ask for. The largest picture that `Check` allows, 8192 × 8192 × 4 bytes, is
// exactly 256 MiB.
static constexpr uint64_t MaxPieceSize = 256u << 20, MaxDataSize = 32u << 20;

std::shared_ptr<const Bundle> Bundle::Open(const std::filesystem::path& file, std::string* error) {
    const auto fail = [&](const std::string& what) {
        if (error) *error = "the content file " + file.filename().string() + " " + what;
        return nullptr;
    };
    const int handle = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return fail(std::string("can't be opened: ") + std::strerror(errno));
    struct stat about {};
    fstat(handle, &about);
    // `mmap` refuses a length of zero, so an empty file goes straight to the failure below.
    void* mapped = about.st_size > 0
                       ? mmap(nullptr, static_cast<size_t>(about.st_size), PROT_READ, MAP_PRIVATE, handle, 0)
                       : MAP_FAILED;
    // The mapping holds the file by itself and needs no open handle.
    close(handle);
    if (mapped == MAP_FAILED) return fail("is empty");

    // The bundle owns the mapping once `_file` is set: if `Check` fails, its destructor unmaps the
    // file.
    const std::shared_ptr<Bundle> bundle(new Bundle);
    bundle->_name = file.filename().string();
    bundle->_file = {static_cast<const char*>(mapped), static_cast<size_t>(about.st_size)};
    const std::string fault = bundle->Check();
    return fault.empty() ? bundle : fail(fault);
}

Bundle::~Bundle() {
    if (!_file.empty()) munmap(const_cast<char*>(_file.data()), _file.size());
}

// Gives the end of the sentence that `fail` begins, or an empty text when all is well.
std::string Bundle::Check() {
    constexpr size_t HeadSize = 8 + sizeof(uint32_t);
    if (_file.size() < HeadSize || !_file.starts_with(BundleMagic)) return "is no bundle";
    uint32_t listSize = 0;
    std::memcpy(&listSize, _file.data() + 8, sizeof listSize);
    // The file is known to hold the head, so this subtraction can't wrap around.
    if (listSize > _file.size() - HeadSize) return "is truncated";
    std::string error;
    if (!FromMessagePack(_file.substr(HeadSize, listSize), _contents, &error)) return "is damaged: " + error;
    _pieces = _file.substr(HeadSize + listSize);

    const auto isWithin = [this](const BundlePiece& piece) {
        // The offset is compared first and then subtracted, as a sum could wrap: offset 10 with a
        // packed size of 2^64 - 5 would add up to 5 and pass.
        return piece.offset <= _pieces.size() && piece.packedSize <= _pieces.size() - piece.offset &&
               piece.size <= MaxPieceSize;
    };
    for (const BundlePicture& picture : _contents.pictures) {
        if (!isWithin(picture)) return "is truncated";
        // The sides must be positive before the casts below, which would turn -1 into a huge
        // number. A picture of 8 × 4 has to have 128 bytes.
        const bool isSound =
            picture.width > 0 && picture.height > 0 && picture.width <= 8192 && picture.height <= 8192;
        if (!isSound || picture.size != uint64_t{4} * static_cast<uint64_t>(picture.width) *
                                            static_cast<uint64_t>(picture.height)) {
            return "has a damaged picture";
        }
    }
    for (const BundleData& data : _contents.data) {
        if (!isWithin(data)) return "is truncated";
        if (data.size > MaxDataSize) return "has something too large: " + data.name;
    }
    for (const BundleSprite& sprite : _contents.sprites) {
        const bool isSound = sprite.picture < _contents.pictures.size() && sprite.uv.size() == 4 &&
                             sprite.size.size() == 2 && sprite.visible.size() == 4 &&
                             (sprite.border.empty() || sprite.border.size() == 4);
        if (!isSound) return "has a damaged sprite: " + sprite.name;
    }
    return {};
}

std::string Bundle::Read(const BundlePiece& piece) const {
    const std::string_view packed = _pieces.substr(piece.offset, piece.packedSize);
    // Equal sizes are the only mark of a piece that is stored as it is; an empty piece also ends
    // here.
    if (piece.packedSize == piece.size) return std::string(packed);
    std::string bytes(piece.size, '\0');
    const size_t size = ZSTD_decompress(bytes.data(), bytes.size(), packed.data(), packed.size());
    // Zstandard reports errors as sizes near the top of the range, far above `MaxPieceSize`, so
    // this one comparison catches both a failure and a result that is too short.
    if (size == piece.size) return bytes;
    LogError("corrupt data in the bundle " + _name);
    return {};
}

}  // namespace vantrel
