// publish_content FOLDER [ENVIRONMENT [REF]]
//     writes into FOLDER what a server hands out, so that players get it without a new game. ENVIRONMENT is
//     that of their games, "production" for all who have not chosen another one; REF says what it was made
//     from, for people

#include <cstdio>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include "content/checker/content_check.h"
#include "content/packer/packer.h"
#include "engine/runtime/runtime.h"
#include "framework/content/content_schema.h"
#include "framework/core/enum_names.h"
#include "framework/core/environment.h"
#include "game/shell/start/vantrel_client.h"

namespace vantrel {

namespace fs = std::filesystem;

static void Print(const std::string& bundle, const AssetBundleSize& size) {
    const auto kilobytes = [](int64_t bytes) { return static_cast<long>((bytes + 1023) / 1024); };
    std::printf("%-10s %6ld kB, with %ld kB of pictures, %ld kB of sounds and %ld kB of views\n",
                bundle.c_str(), kilobytes(size.BundleSize), kilobytes(size.TextureSize),
                kilobytes(size.SoundSize), kilobytes(size.PrefabSize));
}

/// Whether the folder has content in another format, which other games read.
static bool ServesOthers(const fs::path& folder, const std::string& format) {
    constexpr auto skipsLocked = fs::directory_options::skip_permission_denied;
    std::error_code none;
    fs::recursive_directory_iterator file(folder / "AssetBundles", skipsLocked, none);
    for (; file != fs::recursive_directory_iterator(); file.increment(none)) {
        const std::string name = file->path().filename();
        if (name.starts_with("ManifestVersion-") && name.find(format) == name.npos) return true;
    }
    return false;
}

static void Publish(const fs::path& folder, Packer::Publication publication) {
    const fs::path content = "content", cache = "build/art-cache", packed = "build/to-publish";
    // Players' games would refuse what is broken and say nothing, so it must not get that far.
    Packer(content, cache).Pack(packed);
    const std::vector<std::string> faults = ContentCheck::FindFaults(content, packed);
    for (const std::string& fault : faults) std::fprintf(stderr, "%s\n", fault.c_str());
    if (!faults.empty()) throw std::runtime_error("mend this first");

    // Made like a game of this version, which will ask for the same format.
    Runtime game({.data = {}, .content = packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(game);
    publication.format = SchemaHash(game.components);

    Packer packer(content, cache);
    AssetBundleSize all;
    for (const auto& [bundle, size] : packer.Publish(folder, publication)) {
        Print(bundle, size);
        all.Add(size);
    }
    Print("all", all);
    std::string rest;
    for (const std::string& place : packer.StaysWithTheGame()) rest += (rest.empty() ? "" : ", ") + place;
    std::printf(
        "Only a new game brings what has changed in %s, and views in which an object has lost its name or "
        "is gone: installed games keep theirs, since their code may look for it.\n",
        rest.c_str());
    if (ServesOthers(folder, publication.format))
        std::puts(
            "Games that read another format use this folder, too: they keep what was published for them, and "
            "get nothing new.");
}

}  // namespace vantrel

int main(int argc, char** argv) {
    const std::vector<std::string> words(argv + 1, argv + argc);
    vantrel::Packer::Publication publication;
    if (words.size() > 1) publication.environment = words[1];
    if (words.size() > 2) publication.ref = words[2];
    const bool isKnown = vantrel::EnumFromName<vantrel::Environment>(publication.environment).has_value();
    if (words.empty() || words.size() > 3 || words[0].starts_with('-') || !isKnown) {
        std::fputs("publish_content FOLDER [development|integration|qa|staging|production [REF]]\n", stderr);
        return 2;
    }
    try {
        const std::filesystem::path folder = std::filesystem::absolute(words[0]);
        // From build/release/content/publisher to the project, wherever somebody calls it.
        std::filesystem::current_path(std::filesystem::canonical("/proc/self/exe").parent_path() /
                                      "../../../..");
        vantrel::Publish(folder, publication);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "error: nothing was published: %s\n", failure.what());
        return 1;
    }
}
