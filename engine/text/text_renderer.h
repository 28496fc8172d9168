#pragma once

#include <map>
#include <memory>
#include <string>

namespace vantrel {

class AssetSource;
class Font;

/// The fonts of the game by name.
class TextRenderer {
public:
    explicit TextRenderer(AssetSource& assets);
    ~TextRenderer();

    /// The font of that name. A missing one is reported once and another one serves; none only when there is
    /// no font at all.
    Font* GetFont(const std::string& name);

    /// How many glyphs may still be made in this frame: each takes some milliseconds.
    int& Share() { return _share; }
    /// Renews the share, once a frame.
    void StartFrame() { _share = 2; }

private:
    std::unique_ptr<Font> Load(const std::string& name, std::string& error) const;

    AssetSource& _assets;
    std::map<std::string, std::unique_ptr<Font>> _fonts;
    int _share = 2;
};

}  // namespace vantrel
