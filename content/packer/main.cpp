// pack_content CONTENT OUTPUT CACHE
//
// Makes the game's bundles out of the texts in CONTENT. What has been drawn once is kept in CACHE.

#include <atomic>
#include <cstdio>
#include <fstream>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>
#include <thread>

#include <nlohmann/json.hpp>

#include "content/packer/art.h"
#include "content/packer/atlas.h"
#include "content/packer/level_drawing.h"
#include "engine/audio/score.h"
#include "engine/base/hash.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/records/json.h"
#include "engine/records/message_pack.h"
#include "engine/storage/files.h"
#include "engine/text/font_baker.h"
#include "framework/content/bundle_manifest.h"

namespace vantrel {
namespace {

using Json = nlohmann::ordered_json;
namespace fs = std::filesystem;

constexpr char BuiltIn[] = "resources";
constexpr char EmojiFont[] = "NotoColorEmoji.ttf";
/// Changes whenever the packer draws differently, so that the cache forgets.
constexpr char CacheVersion[] = "2";

struct FontRecipe {
    std::string name, file, package;
};
BOOST_DESCRIBE_STRUCT(FontRecipe, (), (name, file, package))

/// Everything that becomes one bundle.
struct Parts {
    std::map<std::string, Art> arts;
    struct Data {
        std::string kind, name, bytes;
    };
    std::vector<Data> data;
};

class Packer {
public:
    Packer(fs::path content, fs::path output, fs::path cache)
        : _content(std::move(content)), _output(std::move(output)), _cache(std::move(cache)) {}

    void Run();

private:
    using Job = std::function<void()>;

    std::string Read(const fs::path& file) const;
    Json ReadJson(const fs::path& file) const;
    void Take(const std::string& bundle, const fs::path& file);
    void TakeConfig(const std::string& bundle, const fs::path& file);
    void TakeFonts(const std::string& bundle);
    void AddArt(const std::string& bundle, const fs::path& source, const std::string& name, const std::string& recipe,
                std::function<Art()> draw);
    void AddData(const std::string& bundle, const std::string& kind, const std::string& name, std::string bytes);
    /// The bytes that `make` gives, from the cache when the recipe is known.
    std::string Cached(const std::string& recipe, const std::function<std::string()>& make) const;
    void RunJobs();
    static std::string Write(const Parts& parts);
    static void Describe(BundleManifest& manifest, const std::string& name, const std::string& hashedName, const Parts& parts);

    const fs::path _content, _output, _cache;
    std::map<std::string, Parts> _bundles;
    std::set<std::string> _names;
    std::vector<std::pair<fs::path, Job>> _jobs;
    std::mutex _lock;
};

fs::path FindFont(const std::string& file, const std::string& package) {
    for (const auto& entry : fs::recursive_directory_iterator("/usr/share/fonts")) {
        if (entry.path().filename() == file) return entry.path();
    }
    throw std::runtime_error("the font " + file + " is not installed; it comes with the package " + package);
}

std::string Packer::Read(const fs::path& file) const {
    const auto text = ReadFile(file);
    if (!text) throw std::runtime_error("it can't be read");
    return *text;
}

Json Packer::ReadJson(const fs::path& file) const {
    return Json::parse(Read(file), nullptr, /*allow_exceptions=*/true, /*ignore_comments=*/true);
}

std::string Packer::Cached(const std::string& recipe, const std::function<std::string()>& make) const {
    const fs::path file = _cache / ContentHash(CacheVersion + recipe);
    if (const auto known = ReadFile(file)) return *known;
    const std::string made = make();
    WriteFile(file, made);
    return made;
}

void Packer::AddArt(const std::string& bundle, const fs::path& source, const std::string& name, const std::string& recipe,
                    std::function<Art()> draw) {
    if (!_names.insert("art " + name).second) throw std::runtime_error("there are two pictures named " + name);
    _jobs.emplace_back(source, [=, this] {
        const std::string cached = Cached(recipe, [&] {
            const Art art = draw();
            const std::string about = ToJson(art);
            return about + '\n' + art.pixels;
        });
        Art art;
        const size_t end = cached.find('\n');
        if (!FromJson(cached.substr(0, end), art)) throw std::runtime_error("the art cache is damaged: delete build/art-cache");
        art.pixels = cached.substr(end + 1);
        const std::lock_guard lock(_lock);
        _bundles[bundle].arts[name] = std::move(art);
    });
}

void Packer::AddData(const std::string& bundle, const std::string& kind, const std::string& name, std::string bytes) {
    const std::lock_guard lock(_lock);
    if (!_names.insert(kind + " " + name).second) throw std::runtime_error("there are two " + kind + " named " + name);
    _bundles[bundle].data.push_back({kind, name, std::move(bytes)});
}

void Packer::Take(const std::string& bundle, const fs::path& file) {
    const fs::path relative = fs::relative(file, _content);
    const std::string kind = *relative.begin(), name = file.stem();
    if (kind == "art" && file.extension() == ".svg") {
        const std::string svg = Read(file);
        AddArt(bundle, file, name, svg, [svg] { return DrawSvg(svg); });
    } else if (kind == "art") {
        static const GlyphArtist artist(FindFont(EmojiFont, "fonts-noto-color-emoji"));
        const Json icons = ReadJson(file);
        for (const auto& [icon, characters] : icons.items()) {
            const std::string glyph = characters.get<std::string>();
            AddArt(bundle, file, icon, "emoji " + glyph, [glyph] {
                static std::mutex one;  // the font has one place for the glyph that it draws
                const std::lock_guard lock(one);
                return artist.Draw(glyph);
            });
        }
    } else if (kind == "sounds" || kind == "music") {
        const std::string score = Read(file);
        _jobs.emplace_back(file, [=, this] {
            AddData(bundle, "sounds", name, Cached("score " + ScoreVersion() + score, [&] {
                std::string error;
                std::string encoded = RenderScore(score, &error);
                if (encoded.empty()) throw std::runtime_error(error);
                return encoded;
            }));
        });
    } else if (kind == "config") {
        TakeConfig(bundle, file);
    } else if (kind == "levels") {
        AddData(bundle, kind, name, ToJson(ReadLevelDrawing(Read(file))));
    } else {
        AddData(bundle, kind, name, ReadJson(file).dump());
    }
}

/// What lies in "AllEnvironments" goes into the folder of each one that has no file of its own.
void Packer::TakeConfig(const std::string& bundle, const fs::path& file) {
    const fs::path relative = fs::relative(file, _content / "config");
    const std::string name = file.stem(), text = ReadJson(file).dump();
    if (*relative.begin() != "AllEnvironments") {
        return AddData(bundle, "config", (relative.parent_path() / name).string(), text);
    }
    for (const std::string environment : {"development", "integration", "qa", "staging", "production"}) {
        if (fs::exists(_content / "config" / environment / file.filename())) continue;
        AddData(bundle, "config", environment + "/" + name, text);
    }
}

void Packer::TakeFonts(const std::string& bundle) {
    // Fields are made for whatever our own texts may say.
    std::set<std::string> used;
    std::string characters;
    for (char c = ' '; c <= '~'; ++c) characters += c;
    characters += "×÷·–—‘’“”…•°¡¿";
    for (const char* folder : {"texts", "views", "levels"}) {
        if (!fs::exists(_content / folder)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(_content / folder)) {
            if (!entry.is_regular_file()) continue;
            const std::string text = Read(entry.path());
            for (size_t i = 0; i < text.size();) {
                size_t end = i + 1;
                while (end < text.size() && (text[end] & 0xc0) == 0x80) ++end;
                if (end > i + 1 && used.insert(text.substr(i, end - i)).second) characters += text.substr(i, end - i);
                i = end;
            }
        }
    }
    std::vector<FontRecipe> recipes;
    std::string error;
    if (!FromJson(Read(_content / "fonts.json"), recipes, &error)) throw std::runtime_error(error);
    for (const FontRecipe& recipe : recipes) {
        const std::string font = Read(FindFont(recipe.file, recipe.package));
        _jobs.emplace_back("fonts.json", [=, this] {
            const std::string cached = Cached("font " + ContentHash(font) + characters, [&] {
                std::string why;
                const auto baked = BakeFont(font, characters, &why);
                if (!baked) throw std::runtime_error(recipe.file + ": " + why);
                const std::string metrics = ToMessagePack(baked->file);
                return std::to_string(metrics.size()) + '\n' + metrics + baked->distances;
            });
            const size_t line = cached.find('\n') + 1, metrics = std::stoul(cached);
            AddData(bundle, "fonts", recipe.name, cached.substr(line, metrics));
            AddData(bundle, "fontFields", recipe.name, cached.substr(line + metrics));
            AddData(bundle, "fontOutlines", recipe.name, font);
        });
    }
}

void Packer::RunJobs() {
    std::atomic<size_t> next = 0;
    std::string failure;
    const auto work = [&] {
        for (size_t i = next++; i < _jobs.size(); i = next++) {
            try {
                _jobs[i].second();
            } catch (const std::exception& error) {
                const std::lock_guard lock(_lock);
                failure += _jobs[i].first.string() + ": " + error.what() + "\n";
            }
        }
    };
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i) threads.emplace_back(work);
    threads.clear();
    if (!failure.empty()) throw std::runtime_error(failure);
}

std::string Packer::Write(const Parts& parts) {
    BundleWriter writer;
    AddAtlas(writer, parts.arts);
    std::vector<Parts::Data> data = parts.data;
    std::sort(data.begin(), data.end(),
              [](const auto& a, const auto& b) { return std::tie(a.kind, a.name) < std::tie(b.kind, b.name); });
    for (const auto& [kind, name, bytes] : data) writer.AddData(kind, name, bytes);
    return writer.Finish();
}

void Packer::Describe(BundleManifest& manifest, const std::string& name, const std::string& hashedName, const Parts& parts) {
    auto& model = manifest.Model();
    (*model.mutable_bundlenamesmap())[name] = hashedName;
    auto& bundle = (*model.mutable_bundlesmap())[hashedName];
    bundle.set_state(messages::BundleModel::Embedded);
    bundle.set_bundlename(hashedName);
    const auto add = [&](const std::string& asset, const std::string& hash) {
        if (!model.mutable_assetsmap()->insert({asset, hashedName}).second) {
            throw std::runtime_error("two bundles have an asset named " + asset);
        }
        (*model.mutable_assets())[asset].set_bundlename(hashedName);
        (*model.mutable_assets())[asset].set_hash(hash);
    };
    for (const auto& [asset, art] : parts.arts) add(asset, ContentHash(art.pixels));
    for (const auto& data : parts.data) add(data.name, ContentHash(data.bytes));
}

void Packer::Run() {
    std::map<std::string, std::vector<std::string>> recipe;
    std::string error;
    if (!FromJson(Read(_content / "bundles.json"), recipe, &error)) throw std::runtime_error("bundles.json: " + error);
    for (const auto& [bundle, folders] : recipe) {
        for (const std::string& folder : folders) {
            if (folder == "fonts") {
                TakeFonts(bundle);
                continue;
            }
            std::set<fs::path> files;
            if (fs::exists(_content / folder)) {
                for (const auto& entry : fs::recursive_directory_iterator(_content / folder)) {
                    if (entry.is_regular_file()) files.insert(entry.path());
                }
            }
            for (const fs::path& file : files) {
                try {
                    Take(bundle, file);
                } catch (const std::exception& failure) {
                    throw std::runtime_error(file.string() + ": " + failure.what());
                }
            }
        }
    }
    RunJobs();

    // The built-in bundle comes last: it holds the manifest of all others.
    fs::create_directories(_output / "EmbeddedAssetBundles");
    BundleManifest manifest;
    std::set<fs::path> written;
    std::string builtIn;
    for (const auto& [name, parts] : _bundles) {
        if (name == BuiltIn) continue;
        const std::string file = Write(parts);
        const std::string hashedName = GetHashedName(name, ContentHash(file));
        Describe(manifest, name, hashedName, parts);
        const fs::path path = _output / "EmbeddedAssetBundles" / hashedName;
        if (!WriteFile(path, file)) throw std::runtime_error("the bundles can't be written to " + _output.string());
        written.insert(path);
    }
    manifest.Model().set_hash(ContentHash(manifest.Encode()));
    Parts& resources = _bundles[BuiltIn];
    resources.data.push_back({"manifest", "Embedded", manifest.Encode()});
    if (!WriteFile(_output / BuiltIn, Write(resources))) {
        throw std::runtime_error("the bundles can't be written to " + _output.string());
    }
    for (const auto& entry : fs::directory_iterator(_output / "EmbeddedAssetBundles")) {
        if (!written.contains(entry.path())) fs::remove(entry.path());
    }
}

}  // namespace
}  // namespace vantrel

int main(int argc, char** argv) {
    if (argc != 4) {
        std::fputs("pack_content CONTENT OUTPUT CACHE\n", stderr);
        return 2;
    }
    try {
        vantrel::Packer(argv[1], argv[2], argv[3]).Run();
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "error: the content can't be packed: %s\n", failure.what());
        return 1;
    }
}
