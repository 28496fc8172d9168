#include "engine/bundles/assets.h"

#include "engine/audio/audio_clip.h"
#include "engine/base/log.h"
#include "engine/render/sprite.h"
#include "engine/render/texture.h"

namespace vantrel {

Assets::Assets() = default;
Assets::~Assets() = default;

bool Assets::Open(const std::filesystem::path& file) {
    std::string error;
    const std::shared_ptr<const Bundle> bundle = Bundle::Open(file, &error);
    if (!bundle) {
        LogError(error);
        return false;
    }
    const size_t firstTexture = _textures.size();
    for (const BundlePicture& picture : bundle->Contents().pictures) {
        _textures.push_back(std::make_unique<Texture>(picture.width, picture.height, PixelFormat::Rgba,
                                                      [bundle, &picture] { return bundle->Read(picture); }));
    }
    for (const BundleSprite& sprite : bundle->Contents().sprites) {
        const auto box = [](const std::vector<float>& v) { return Box{{v[0], v[1]}, {v[2], v[3]}}; };
        const Box border = sprite.border.empty() ? Box{} : box(sprite.border);
        if (_sprites.contains(sprite.name)) continue;  // whoever uses the first one keeps it
        _sprites.emplace(sprite.name,
                         std::make_unique<const Sprite>(Sprite{sprite.name,
                                                               _textures[firstTexture + sprite.picture].get(),
                                                               box(sprite.uv),
                                                               {sprite.size[0], sprite.size[1]},
                                                               box(sprite.visible),
                                                               border.min,
                                                               border.max}));
    }
    for (const BundleData& data : bundle->Contents().data) {
        _data[data.kind].try_emplace(data.name, Data{bundle, &data, nullptr});
    }
    return true;
}

const Sprite* Assets::FindSprite(std::string_view name) {
    const auto found = _sprites.find(name);
    return found == _sprites.end() ? nullptr : found->second.get();
}

const std::string* Assets::FindData(std::string_view kind, std::string_view name) {
    const auto ofKind = _data.find(kind);
    if (ofKind == _data.end()) return nullptr;
    const auto found = ofKind->second.find(name);
    if (found == ofKind->second.end()) return nullptr;
    Data& data = found->second;
    if (!data.bytes) data.bytes = std::make_unique<const std::string>(data.bundle->Read(*data.place));
    return data.bytes.get();
}

const AudioClip* Assets::FindSound(std::string_view name) {
    const auto known = _sounds.find(name);
    if (known != _sounds.end()) return known->second.get();
    const auto ofKind = _data.find("sounds");
    if (ofKind == _data.end()) return nullptr;
    const auto found = ofKind->second.find(name);
    if (found == ofKind->second.end()) return nullptr;
    auto clip = std::make_unique<const AudioClip>(std::string(name),
                                                  found->second.bundle->Read(*found->second.place));
    return _sounds.emplace(name, std::move(clip)).first->second.get();
}

std::vector<std::string> Assets::Names(std::string_view kind) const {
    std::vector<std::string> names;
    const auto found = _data.find(kind);
    if (found == _data.end()) return names;
    for (const auto& [name, data] : found->second) names.push_back(name);
    return names;
}

}  // namespace vantrel
