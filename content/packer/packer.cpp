#include "content/packer/packer.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <optional>
#include <stdexcept>
#include <thread>

#include <nlohmann/json.hpp>

#include "content/packer/asset_hash.h"
#include "content/packer/atlas.h"
#include "content/packer/difficulty_tables.h"
#include "content/packer/drawn_video.h"
#include "content/packer/sheet.h"
#include "engine/audio/score.h"
#include "engine/base/hash.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/device/device.h"
#include "engine/records/json.h"
#include "engine/records/message_pack.h"
#include "engine/storage/files.h"
#include "engine/text/font_baker.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/content/background_download_asset_bundles_service.h"
#include "framework/content/bundle_manifest.h"
#include "framework/core/client_version_utils.h"
#include "game/level/levels/level_drawing.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

using Json = nlohmann::ordered_json;

constexpr char BuiltIn[] = "resources";
constexpr char EmojiFont[] = "NotoColorEmoji.ttf";
/// Changes whenever the packer draws differently, so that the cache forgets.
constexpr char CacheVersion[] = "2";

struct FontRecipe {
    std::string name, file, package;
};
BOOST_DESCRIBE_STRUCT(FontRecipe, (), (name, file, package))

fs::path FindFont(const std::string& file, const std::string& package) {
    for (const auto& entry : fs::recursive_directory_iterator("/usr/share/fonts")) {
        if (entry.path().filename() == file) return entry.path();
    }
    throw std::runtime_error("the font " + file + " is not installed; it comes with the package " + package);
}

std::string Read(const fs::path& file) {
    const auto text = ReadFile(file);
    if (!text) throw std::runtime_error("it can't be read");
    return *text;
}

/// Gives none only where there is no such file. One that can't be read isn't left out, and it would be wrong
/// to go on as if it were.
std::optional<std::string> ReadIfThere(const fs::path& file) {
    const auto text = ReadFile(file);
    if (!text && IsThere(file)) throw std::runtime_error(file.string() + ": it can't be read");
    return text;
}

Json ReadJson(const fs::path& file) {
    try {
        return Json::parse(Read(file), nullptr, /*allow_exceptions=*/true, /*ignore_comments=*/true);
    } catch (const Json::exception& error) {
        const std::string_view text = error.what();
        throw std::runtime_error(std::string(text.substr(text.find("] ") + 2)));  // without its number
    }
}

/// Notes what exists for certain screens too: "lobby" when there is a "lobby_tablet".
void ListVariants(messages::BundleManifestModel& model) {
    std::set<std::string> names;
    for (const auto& [asset, bundle] : model.assetsmap()) {
        for (const std::string_view suffix : {"_web", "_webapp", "_tablet", "_widescreen"}) {
            if (asset.ends_with(suffix)) names.insert(asset.substr(0, asset.size() - suffix.size()));
        }
    }
    for (const std::string& name : names) model.add_assetsvariantmap(name);
}

}  // namespace

std::string Packer::Cached(const std::string& recipe, const std::function<std::string()>& make) const {
    const fs::path file = _cache / ContentHash(CacheVersion + recipe);
    if (const auto known = ReadFile(file)) return *known;
    const std::string made = make();
    // Another packer may be making the same: each writes a file of its own, and the last one stays.
    static std::atomic<int> count = 0;
    fs::path own = file;
    own += "." + std::to_string(getpid()) + "." + std::to_string(++count);
    std::error_code ignored;  // then it is made again next time
    if (WriteFile(own, made)) fs::rename(own, file, ignored);
    return made;
}

void Packer::AddArt(const std::string& bundle, const fs::path& source, const std::string& name,
                    const std::string& recipe, std::function<Art()> draw) {
    if (!_names.insert("art " + name).second)
        throw std::runtime_error("there are two pictures named " + name);
    _sources[name] = source;
    AddJob(source, [=, this] {
        const std::string cached = Cached(recipe, [&] {
            const Art art = draw();
            const std::string about = ToJson(art);
            return about + '\n' + art.pixels;
        });
        Art art;
        const size_t end = cached.find('\n');
        const bool isRead = end != std::string::npos && FromJson(cached.substr(0, end), art);
        if (isRead) art.pixels = cached.substr(end + 1);
        const size_t count = static_cast<size_t>(art.width) * static_cast<size_t>(art.height);
        if (!isRead || art.pixels.size() != 4 * count) {
            throw std::runtime_error("its picture in the cache is damaged: delete the folder " +
                                     _cache.string());
        }
        const std::lock_guard lock(_lock);
        _bundles[bundle].arts[name] = std::move(art);
    });
}

void Packer::AddData(const std::string& bundle, const std::string& kind, const std::string& name,
                     std::string bytes, const fs::path& source) {
    const std::lock_guard lock(_lock);
    _sources[name] = source;
    if (!_names.insert(kind + " " + name).second)
        throw std::runtime_error("there are two " + kind + " named " + name);
    _bundles[bundle].data.push_back({kind, name, std::move(bytes)});
}

void Packer::TakeFolder(const std::string& bundle, const std::string& folder) {
    if (folder == "fonts") return TakeFonts(bundle);
    std::set<fs::path> files;
    if (fs::is_regular_file(_content / folder)) files.insert(_content / folder);
    if (fs::is_directory(_content / folder)) {
        for (const auto& entry : fs::recursive_directory_iterator(_content / folder)) {
            if (entry.is_regular_file()) files.insert(entry.path());
        }
    }
    const auto isNamedMoreClosely = [&](const fs::path& file) {
        const std::string path = fs::relative(file, _content);
        for (const auto& [other, places] : _recipe) {
            for (const std::string& place : places) {
                const bool isInIt = path == place || path.starts_with(place + "/");
                if (isInIt && place.size() > folder.size()) return true;
            }
        }
        return false;
    };
    for (const fs::path& file : files) {
        if (isNamedMoreClosely(file)) continue;
        try {
            Take(bundle, file);
        } catch (const std::exception& failure) {
            throw std::runtime_error(file.string() + ": " + failure.what());
        }
    }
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
        AddJob(file, [=, this] {
            AddData(bundle, "sounds", name,
                    Cached("score " + ScoreVersion() + score,
                           [&] {
                               std::string error;
                               std::string encoded = RenderScore(score, &error);
                               if (encoded.empty()) throw std::runtime_error(error);
                               return encoded;
                           }),
                    file);
        });
    } else if (kind == "config") {
        TakeConfig(bundle, file);
    } else if (kind == "levels") {
        const LevelData level = ReadLevelFile(Read(file));
        if (const Result check = level.Validate(); check.Failed()) {
            std::string& fault =
                _unfinishedLevels.emplace_back(file.string() + ": players can't win this level:");
            for (const std::string& why : check.Messages()) fault += " " + why;
        }
        AddData(bundle, kind, name, ToJson(level), file);
    } else if (file.extension() != ".json") {
        AddData(bundle, kind, name, Read(file), file);  // a message for the program, as it is
    } else {
        AddData(bundle, kind, name, ReadJson(file).dump(), file);
    }
}

/// What lies in "AllEnvironments" goes into the folder of each one that has no file of its own.
void Packer::TakeConfig(const std::string& bundle, const fs::path& file) {
    const fs::path relative = fs::relative(file, _content / "config");
    const std::string name = file.stem();
    std::string text = ReadJson(file).dump();
    if (name == "DynamicDifficultyConfig") text = ImportDifficultyTables(text);
    if (*relative.begin() != "AllEnvironments") {
        return AddData(bundle, "config", (relative.parent_path() / name).string(), text, file);
    }
    for (const std::string environment : {"development", "integration", "qa", "staging", "production"}) {
        if (fs::exists(_content / "config" / environment / file.filename())) continue;
        AddData(bundle, "config", environment + "/" + name, text, file);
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
                if (end > i + 1 && used.insert(text.substr(i, end - i)).second)
                    characters += text.substr(i, end - i);
                i = end;
            }
        }
    }
    std::vector<FontRecipe> recipes;
    std::string error;
    if (!FromJson(Read(_content / "fonts.json"), recipes, &error)) throw std::runtime_error(error);
    for (const FontRecipe& recipe : recipes) {
        const std::string font = Read(FindFont(recipe.file, recipe.package));
        AddJob(_content / "fonts.json", [=, this] {
            const std::string cached = Cached("font file " + ContentHash(font) + characters, [&] {
                std::string why;
                const auto baked = BakeFont(font, characters, &why);
                if (!baked) throw std::runtime_error(recipe.file + ": " + why);
                const std::string metrics = ToMessagePack(baked->file);
                return std::to_string(metrics.size()) + '\n' + metrics + baked->distances;
            });
            const size_t line = cached.find('\n') + 1, metrics = std::stoul(cached);
            const fs::path source = _content / "fonts.json";
            AddData(bundle, "fonts", recipe.name, cached.substr(line, metrics), source);
            AddData(bundle, "fontFields", recipe.name, cached.substr(line + metrics), source);
            AddData(bundle, "fontOutlines", recipe.name, font, source);
        });
    }
}

void Packer::TakeVideos() {
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(_content / "videos", none)) {
        const fs::path file = entry.path();
        AddJob(file, [this, file] {
            DrawnVideo drawn;
            std::string error;
            const std::string text = Read(file);
            if (!FromJson(text, drawn, &error)) throw std::runtime_error(error);
            const auto readArt = [this](const std::string& art) {
                const auto drawing = ReadFile(_content / "art" / (art + ".svg"));
                return drawing ? *drawing : throw std::runtime_error("there is no drawing " + art);
            };
            std::string recipe = "video " + ScoreVersion() + text;
            for (const VideoLayer& layer : drawn.layers) recipe += readArt(layer.art);
            std::string video = Cached(recipe, [&] { return RenderVideo(drawn, readArt); });
            const std::lock_guard lock(_lock);
            _videos[file.stem()] = std::move(video);
        });
    }
}

void Packer::WriteVideos(const fs::path& folder) const {
    for (const auto& [name, video] : _videos) {
        if (!WriteSharedFile(folder / (name + ".ogv"), video))
            throw std::runtime_error("the videos can't be written to " + folder.string());
    }
}

void Packer::RunJobs() {
    std::atomic<size_t> next = 0;
    std::string failure;
    const auto work = [&] {
        for (size_t i = next++; i < _jobs.size(); i = next++) {
            try {
                _jobs[i].run();
            } catch (const std::exception& error) {
                const std::lock_guard lock(_lock);
                failure += (failure.empty() ? "" : "\n") + _jobs[i].source.string() + ": " + error.what();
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
    std::ranges::sort(data, [](const auto& a, const auto& b) {
        return std::tie(a.kind, a.name) < std::tie(b.kind, b.name);
    });
    for (const auto& [kind, name, bytes] : data) writer.AddData(kind, name, bytes);
    return writer.Finish();
}

void Packer::AddBundle(BundleManifest& manifest, const std::string& name, const std::string& hashedName,
                       const Parts& parts) const {
    const AssetHashGenerator hashes{
        _content, ClientVersionUtils::Version(Device({}, {}).ApplicationVersion()),
        ReadRecord<AssetBundlesConfig>("config/Common/AssetBundlesConfig.json").AssetBundlesVersion};
    auto& model = manifest.Model();
    (*model.mutable_bundlenamesmap())[name] = hashedName;
    auto& bundle = (*model.mutable_bundlesmap())[hashedName];
    bundle.set_state(messages::BundleModel::Embedded);
    bundle.set_bundlename(hashedName);
    const auto add = [&](const std::string& asset) {
        if (!model.mutable_assetsmap()->insert({asset, hashedName}).second) {
            throw std::runtime_error("Asset " + asset +
                                     " already exists in bundle: " + model.assetsmap().at(asset));
        }
        (*model.mutable_assets())[asset].set_bundlename(hashedName);
        (*model.mutable_assets())[asset].set_hash(
            hashes.GenerateAssetHash(fs::relative(_sources.at(asset), _content)));
    };
    for (const auto& [asset, art] : parts.arts) add(asset);
    for (const auto& data : parts.data) add(data.name);
}

int Packer::SecondsOfNow() {
    // Counted from 2020 on, they fit into the number until 2088.
    constexpr std::chrono::sys_days start = std::chrono::January / 1 / 2020;
    const auto since = std::chrono::system_clock::now() - start;
    return static_cast<int>(std::chrono::duration_cast<std::chrono::seconds>(since).count());
}

void Packer::TakeAll() {
    std::string error;
    if (!FromJson(Read(_content / "bundles.json"), _recipe, &error)) {
        throw std::runtime_error((_content / "bundles.json").string() + ": " + error);
    }
    for (const auto& [bundle, folders] : _recipe) {
        for (const std::string& folder : folders) TakeFolder(bundle, folder);
    }
    FindHolesInRoad();
    TakeVideos();
    RunJobs();
}

/// Notes missing levels. In their place players get a late one, with kinds of tiles that have not been
/// explained yet.
void Packer::FindHolesInRoad() {
    constexpr std::string_view road = "levels lvl_";
    std::set<int> numbers;
    for (const std::string& name : _names) {
        const bool isVariant = name.find_first_not_of("0123456789", road.size()) != std::string::npos;
        if (name.starts_with(road) && !isVariant) numbers.insert(std::atoi(name.c_str() + road.size()));
    }
    int next = numbers.empty() ? 0 : *numbers.begin();
    for (const int number : numbers) {
        for (; next < number; ++next)
            _unfinishedLevels.push_back("content/levels/lvl_" + std::to_string(next) + ".json is missing");
        ++next;
    }
}

template <class T>
T Packer::ReadRecord(const std::string& file) const {
    T record;
    const auto text = ReadIfThere(_content / file);
    std::string error;
    if (text && !FromJson(*text, record, &error))
        throw std::runtime_error((_content / file).string() + ": " + error);
    return record;
}

BundleManifest Packer::WriteBundles(const fs::path& folder) {
    fs::create_directories(folder);
    BundleManifest manifest;
    for (const auto& [name, parts] : _bundles) {
        if (name == BuiltIn) continue;
        const std::string file = Write(parts);
        const std::string hashedName = GetHashedName(name, ContentHash(file));
        AddBundle(manifest, name, hashedName, parts);
        // A file of that name may have been damaged since it was written.
        if (ReadFile(folder / hashedName) != file && !WriteSharedFile(folder / hashedName, file))
            throw std::runtime_error("the bundles can't be written to " + folder.string());
    }
    for (const BackgroundBundle& later :
         ReadRecord<BackgroundDownloadBundles>("config/Common/BackgroundDownloadBundles.json").Bundles) {
        const std::string bundle = manifest.GetBundleName(later.Name);
        if (!bundle.empty())
            manifest.Model().mutable_bundlesmap()->at(bundle).set_state(
                messages::BundleModel::RequireDownload);
    }
    AddDependencies(manifest);
    ListVariants(manifest.Model());
    manifest.Model().set_hash(ContentHash(manifest.Encode()));
    return manifest;
}

/// A bundle needs another one when a view or a configuration in it names something that lies there.
void Packer::AddDependencies(BundleManifest& manifest) const {
    const auto rules = ReadRecord<AssetBundlesConfig>("config/Common/AssetBundlesConfig.json").Rules;
    for (const auto& [name, parts] : _bundles) {
        if (name == BuiltIn) continue;
        std::map<std::string, std::string> needed;  ///< each with the asset that needs it
        for (const auto& [kind, asset, bytes] : parts.data) {
            if (kind != "views" && kind != "config") continue;
            for (size_t start = bytes.find('"'); start != std::string::npos;
                 start = bytes.find('"', start + 1)) {
                const size_t end = bytes.find('"', start + 1);
                if (end == std::string::npos) break;
                const ResultOf<std::string> other =
                    manifest.GetContainingBundle(bytes.substr(start + 1, end - start - 1));
                const std::string otherName = GetNameWithoutHash(other.Data);
                start = end;
                if (other.Failed() || otherName == name || !needed.try_emplace(other.Data, asset).second)
                    continue;
                if (rules.IsDependencyValid(name, otherName)) continue;
                const bool isFault = rules.FailOnBuildDependenciesViolations ||
                                     (kind == "views" && rules.FailOnPrefabDependenciesViolations);
                if (isFault)
                    throw std::runtime_error(asset + " in " + name + " may need nothing in " + otherName);
            }
        }
        auto& bundle = manifest.Model().mutable_bundlesmap()->at(manifest.GetBundleName(name));
        for (const auto& [other, asset] : needed) bundle.add_directdependencies(other);
    }
}

void Packer::Pack(const fs::path& output) {
    TakeAll();
    // Only warnings: the levels' author may still be at work, and needs the game to try them.
    for (const std::string& level : _unfinishedLevels) std::fprintf(stderr, "warning: %s\n", level.c_str());
    // The built-in bundle comes last: it holds the manifest of all others.
    const BundleManifest manifest = WriteBundles(output / EmbeddedAssetsFolderName);
    WriteVideos(output / "videos");
    Parts& resources = _bundles[BuiltIn];
    resources.data.push_back({"manifest", "Embedded", manifest.Encode()});
    resources.data.push_back(
        {"manifest", "EmbeddedVersion",
         ToJson(BundlesManifestVersion{.ManifestHash = manifest.Model().hash(), .BuildId = _buildId})});
    if (!WriteSharedFile(output / BuiltIn, Write(resources))) {
        throw std::runtime_error("the bundles can't be written to " + output.string());
    }
    std::vector<fs::path> outdated;
    for (const auto& entry : fs::directory_iterator(output / EmbeddedAssetsFolderName)) {
        if (!manifest.Model().bundlesmap().contains(entry.path().filename()))
            outdated.push_back(entry.path());
    }
    for (const fs::path& file : outdated) fs::remove(file);
}

std::map<std::string, AssetBundleSize> Packer::Publish(const fs::path& output,
                                                       const Publication& publication) {
    umask(umask(0) & 022);  // or a web server might not be allowed to look into the folders
    TakeAll();
    if (!_unfinishedLevels.empty()) throw std::runtime_error(_unfinishedLevels.front());
    const auto config = ReadRecord<AssetBundlesConfig>("config/Common/AssetBundlesConfig.json");
    const fs::path platform = output / "AssetBundles/Android", folder = platform / config.AssetBundlesVersion;
    const std::string game = ClientVersionUtils::Version(Device({}, {}).ApplicationVersion());
    BundleManifest manifest = WriteBundles(folder);
    manifest.Model().set_hash(publication.format + "-" + manifest.Model().hash());
    WriteVideos(output / "videos");

    // The small file with the version comes last, so that all files of that version are there for whoever
    // reads it.
    const fs::path place =
        platform / game /
        config.GetManifestVersionFileName(
            ReadRecord<ClientConfig>("config/ClientConfig.json")._uniqueID + "-" + publication.format,
            publication.environment);
    BundlesManifestVersion last;
    if (FromJson(ReadIfThere(place).value_or(""), last) && last.BuildId > _buildId)
        throw std::runtime_error(
            "the last publication has a later time than this computer's clock: set the clock, or delete " +
            place.string() + " if the other one was wrong");
    const BundlesManifestVersion version{manifest.Model().hash(), _buildId, publication.ref};
    const std::string name = GetHashedName("BundleManifest_" + game, version.ManifestHash) + ".bytes";
    if (!WriteSharedFile(folder / name, manifest.Encode()) || !WriteSharedFile(place, ToJson(version)))
        throw std::runtime_error("the content can't be written to " + output.string());

    std::map<std::string, AssetBundleSize> sizes;
    for (const auto& [bundle, parts] : _bundles) {
        if (bundle == BuiltIn) continue;
        AssetBundleSize& size = sizes[bundle];
        size.BundleSize = static_cast<int64_t>(fs::file_size(folder / manifest.GetBundleName(bundle)));
        for (const auto& [asset, art] : parts.arts)
            size.TextureSize += static_cast<int64_t>(art.pixels.size());
        for (const auto& data : parts.data) {
            if (data.kind == "sounds") size.SoundSize += static_cast<int64_t>(data.bytes.size());
            if (data.kind == "views") size.PrefabSize += static_cast<int64_t>(data.bytes.size());
        }
    }
    return sizes;
}

void Packer::DrawSheet(const fs::path& picture) {
    TakeFolder(BuiltIn, "art");
    RunJobs();
    if (!WriteSheet(_bundles[BuiltIn].arts, picture))
        throw std::runtime_error("can't write " + picture.string());
}

}  // namespace vantrel
