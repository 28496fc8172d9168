/*
 * Finds sprites, sounds and data by name across all open bundles. `_bundles` owns what was opened,
 * while `_own`, `_newer` and `_order` hold plain pointers to it, and the first match in `_order`
 * wins. Opening a bundle builds its indexes; texts and sounds are read when first asked for and
 * then kept, so pointers to them stay valid. Replaced texts come before all bundles, but only in
 * `FindData`.
 */
#include "engine/bundles/assets.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/audio/audio_clip.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/bundles/bundle.h"
#include "engine/render/sprite.h"
#include "engine/render/texture.h"

namespace vantrel {

// A bundle with its indexes by name. It must stay at one address, because the texture loaders
// capture `this`, and so it is held by a unique_ptr.
struct Assets::OpenBundle {
    struct Data {
        const BundleData* place;
        std::unique_ptr<const std::string> bytes;  ///< once it was asked for
        std::unique_ptr<const AudioClip> sound;
        // Settled at the first read. A broken piece counts as absent in `Text`, and the search
        // goes on in the next bundle.
        bool isBroken = false;
    };

    explicit OpenBundle(std::shared_ptr<const Bundle> opened) : bundle(std::move(opened)) {
        for (const BundlePicture& picture : bundle->Contents().pictures) {
            // One texture for each picture, in the same order, since sprites name their picture by
            // its index.
            textures.push_back(std::make_unique<Texture>(picture.width, picture.height, PixelFormat::Rgba,
                                                         [this, &picture] { return bundle->Read(picture); }));
        }
        for (const BundleSprite& sprite : bundle->Contents().sprites) {
            // Needs four numbers: the min corner, then the max corner. Only the border may be
            // empty, which means none.
            const auto box = [](const std::vector<float>& v) { return Box{{v[0], v[1]}, {v[2], v[3]}}; };
            const Box border = sprite.border.empty() ? Box{} : box(sprite.border);
            // Where a name occurs twice in a bundle, the first one stays.
            sprites.try_emplace(sprite.name, Sprite{sprite.name,
                                                    textures[sprite.picture].get(),
                                                    box(sprite.uv),
                                                    {sprite.size[0], sprite.size[1]},
                                                    box(sprite.visible),
                                                    border.min,
                                                    border.max});
        }
        for (const BundleData& piece : bundle->Contents().data)
            data[piece.kind].try_emplace(piece.name, Data{&piece, nullptr, nullptr, false});
    }

    Data* Find(std::string_view kind, std::string_view name) {
        const auto ofKind = data.find(kind);
        if (ofKind == data.end()) return nullptr;
        const auto found = ofKind->second.find(name);
        return found == ofKind->second.end() ? nullptr : &found->second;
    }
    const std::string* Text(std::string_view kind, std::string_view name) {
        Data* found = Find(kind, name);
        if (!found) return nullptr;
        // Read and checked once; later calls get the same string.
        if (!found->bytes) {
            found->bytes = std::make_unique<const std::string>(bundle->Read(*found->place));
            found->isBroken =
                makesSense && !makesSense(found->place->kind, found->place->name, *found->bytes);
        }
        return found->isBroken ? nullptr : found->bytes.get();
    }

    // When empty, any text is accepted. `UseNewer` sets it before the bundle joins the search.
    MakesSense makesSense;
    const std::shared_ptr<const Bundle> bundle;
    std::vector<std::unique_ptr<Texture>> textures;
    std::map<std::string, Sprite, std::less<>> sprites;
    std::map<std::string, std::map<std::string, Data, std::less<>>, std::less<>> data;  ///< by kind and name
};

Assets::Assets() = default;
// Defined here, where OpenBundle is complete, as deleting one requires.
Assets::~Assets() = default;

Assets::OpenBundle* Assets::Find(const std::filesystem::path& file) {
    const auto known = _bundles.find(file);
    if (known != _bundles.end()) return known->second.get();
    std::string error;
    std::shared_ptr<const Bundle> bundle = Bundle::Open(file, &error);
    if (bundle) return (_bundles[file] = std::make_unique<OpenBundle>(std::move(bundle))).get();
    // A failure is logged but not remembered, so the next call tries the file again.
    LogError(error);
    return nullptr;
}

bool Assets::Open(const std::filesystem::path& file) {
    OpenBundle* bundle = Find(file);
    if (!bundle) return false;
    _own.push_back(bundle);
    // Added at the end: bundles opened earlier win over later ones.
    _order.push_back(bundle);
    return true;
}

bool Assets::OpenPacked(const std::filesystem::path& folder) {
    bool isWhole = Open(folder / "resources");
    // With an error code, a folder that is missing yields no files instead of an exception.
    std::error_code none;
    // Sorted, because a directory lists its files in no fixed order, and the order of opening
    // decides which bundle wins.
    std::set<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(folder / EmbeddedAssetsFolderName, none))
        files.insert(file.path());
    // `Open` stands on the left so that it still runs after an earlier failure.
    for (const auto& file : files) isWhole = Open(file) && isWhole;
    return isWhole;
}

std::vector<std::string> Assets::UseNewer(const std::vector<std::filesystem::path>& files,
                                          const MakesSense& makesSense) {
    // Bundles that drop out leave the search but stay in `_bundles`, so pointers into them remain
    // valid.
    const std::vector<OpenBundle*> old = std::exchange(_newer, {});
    for (const auto& file : files) {
        OpenBundle* bundle = Find(file);
        if (!bundle) continue;
        bundle->makesSense = makesSense;
        _newer.push_back(bundle);
    }
    _order = _own;
    // Newer bundles go behind the first own one and before the rest: own R, A, B and newer N give
    // R, N, A, B.
    _order.insert(_order.begin() + (_own.empty() ? 0 : 1), _newer.begin(), _newer.end());

    std::vector<std::string> changed;
    // Collects the views of bundles that left, then of those that came. From A, B to B, C, that is
    // the views of A and C; a name in both is listed twice.
    for (const auto& [some, others] : {std::pair(old, _newer), std::pair(_newer, old)}) {
        for (const OpenBundle* bundle : some) {
            const auto views = bundle->data.find("views");
            if (views == bundle->data.end() || Contains(others, bundle)) continue;
            for (const auto& [name, data] : views->second) changed.push_back(name);
        }
    }
    return changed;
}

const Sprite* Assets::FindSprite(std::string_view name) {
    for (const OpenBundle* bundle : _order) {
        const auto found = bundle->sprites.find(name);
        // The map is not changed after construction, so this address holds as long as the bundle.
        if (found != bundle->sprites.end()) return &found->second;
    }
    return nullptr;
}

const std::string* Assets::FindIn(const std::vector<OpenBundle*>& bundles, std::string_view kind,
                                  std::string_view name) {
    for (OpenBundle* bundle : bundles) {
        // None means absent or broken. A newer text that fails its check thus gives way to the one
        // in the next bundle.
        if (const std::string* text = bundle->Text(kind, name)) return text;
    }
    return nullptr;
}

void Assets::Replace(const std::string& kind, const std::string& name, std::string text) {
    _replaced[{kind, name}] = std::move(text);
}

const std::string* Assets::FindData(std::string_view kind, std::string_view name) {
    // Spares building two strings per lookup while nothing is replaced.
    if (!_replaced.empty()) {
        const auto replaced = _replaced.find({std::string(kind), std::string(name)});
        if (replaced != _replaced.end()) return &replaced->second;
    }
    return FindIn(_order, kind, name);
}

const std::string* Assets::FindOwnData(std::string_view kind, std::string_view name) {
    // Passes over replacements and bundles that are merely newer, for callers that want what was
    // opened through `Open`.
    return FindIn(_own, kind, name);
}

const AudioClip* Assets::FindSound(std::string_view name) {
    for (OpenBundle* bundle : _order) {
        OpenBundle::Data* found = bundle->Find("sounds", name);
        if (!found) continue;
        // The clip is made at the first request and shared by later ones.
        if (!found->sound)
            found->sound =
                std::make_unique<const AudioClip>(std::string(name), bundle->bundle->Read(*found->place));
        return found->sound.get();
    }
    return nullptr;
}

std::vector<std::string> Assets::Names(std::string_view kind) const {
    // The set sorts the names and merges those that several bundles have.
    std::set<std::string> names;
    for (const OpenBundle* bundle : _order) {
        const auto found = bundle->data.find(kind);
        if (found == bundle->data.end()) continue;
        for (const auto& [name, data] : found->second) names.insert(name);
    }
    return {names.begin(), names.end()};
}

// True for a sprite or a piece of data of any kind. It looks at the indexes alone, so nothing is
// read.
bool Assets::Has(std::string_view name) const {
    return std::ranges::any_of(_order, [&](const OpenBundle* bundle) {
        return bundle->sprites.contains(name) || std::ranges::any_of(bundle->data, [&](const auto& kind) {
                   return kind.second.contains(name);
               });
    });
}

}  // namespace vantrel
