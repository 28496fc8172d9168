/*
 * Loads fonts by name on demand and keeps them for the renderer's lifetime. `GetFont` answers from
 * the map or calls `Load`, which joins the metrics and distance data of the same name, and then
 * links the font to the others as fallbacks.
 */
#include "engine/text/text_renderer.h"

#include "engine/base/log.h"
#include "engine/bundles/asset_source.h"
#include "engine/records/message_pack.h"
#include "engine/text/font.h"

namespace vantrel {

TextRenderer::TextRenderer(AssetSource& assets) : _assets(assets) {}
TextRenderer::~TextRenderer() = default;

std::unique_ptr<Font> TextRenderer::Load(const std::string& name, std::string& error) const {
    const std::string* metrics = _assets.FindData("fonts", name);
    const std::string* distances = _assets.FindData("fontFields", name);
    FontFile file;
    // Set beforehand for the case of missing data; a failed parse gets the same string to report
    // into.
    error = "it is not among the content";
    if (!metrics || !distances || !FromMessagePack(*metrics, file, &error)) return nullptr;
    return std::make_unique<Font>(name, std::move(file), *distances, _assets);
}

Font* TextRenderer::GetFont(const std::string& name) {
    const auto known = _fonts.find(name);
    if (known != _fonts.end()) return known->second.get();
    std::string error;
    std::unique_ptr<Font> font = Load(name, error);
    if (!font) {
        LogError("the font " + name + " can't be used: " + error);
        for (const std::string& other : _assets.Names("fonts")) {
            if (!font) font = Load(other, error);
        }
    }
    // Stored before the fallbacks are linked: they call `GetFont` for each other, and finding this
    // entry ends the recursion. A null result is kept too.
    Font* loaded = _fonts.emplace(name, std::move(font)).first->second.get();
    for (const std::string& other : _assets.Names("fonts")) {
        if (loaded && other != name) loaded->SetFallback(GetFont(other));
    }
    return loaded;
}

}  // namespace vantrel
