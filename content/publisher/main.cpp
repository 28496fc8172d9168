// publish_content FOLDER [ENVIRONMENT [REF]]
//     writes into FOLDER what a server hands out, so that players get it without a new game; REF says what it
//     was made from. For people in the project's folder

#include <cstdio>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include "content/checker/content_check.h"
#include "content/packer/packer.h"

static void Print(const std::string& bundle, const vantrel::AssetBundleSize& size) {
    const auto kilobytes = [](int64_t bytes) { return static_cast<long>((bytes + 1023) / 1024); };
    std::printf("%-10s %6ld kB, with %ld kB of pictures, %ld kB of sounds and %ld kB of views\n",
                bundle.c_str(), kilobytes(size.BundleSize), kilobytes(size.TextureSize),
                kilobytes(size.SoundSize), kilobytes(size.PrefabSize));
}

int main(int argc, char** argv) {
    if (argc < 2 || argc > 4) {
        std::fputs("publish_content FOLDER [ENVIRONMENT [REF]]\n", stderr);
        return 2;
    }
    try {
        const std::filesystem::path content = "content", cache = "build/art-cache",
                                    packed = "build/to-publish";
        // Players' games would refuse what is broken and say nothing, so it must not get that far.
        vantrel::Packer(content, cache).Pack(packed);
        const std::vector<std::string> faults = vantrel::ContentCheck::FindFaults(content, packed);
        for (const std::string& fault : faults) std::fprintf(stderr, "%s\n", fault.c_str());
        if (!faults.empty()) throw std::runtime_error("mend this first");

        vantrel::Packer::Publication publication;
        if (argc > 2) publication.environment = argv[2];
        if (argc > 3) publication.ref = argv[3];
        vantrel::AssetBundleSize all;
        for (const auto& [bundle, size] : vantrel::Packer(content, cache).Publish(argv[1], publication)) {
            Print(bundle, size);
            all.Add(size);
        }
        Print("all", all);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "error: nothing was published: %s\n", failure.what());
        return 1;
    }
}
