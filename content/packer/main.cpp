// pack_content CONTENT OUTPUT CACHE
//     makes the game's bundles out of the texts in CONTENT; what has been drawn once is kept in CACHE
// pack_content --publish CONTENT FOLDER CACHE [ENVIRONMENT [REF]]
//     writes into FOLDER what a server hands out, so that players get it without a new game; REF says what it
//     was made from
// pack_content --sheet FILE.png
//     draws every sprite with its name; for people in the project's folder

#include <cstdio>
#include <exception>
#include <string_view>

#include "content/packer/packer.h"

static void Print(const std::string& bundle, const vantrel::AssetBundleSize& size) {
    const auto kilobytes = [](int64_t bytes) { return static_cast<long>((bytes + 1023) / 1024); };
    std::printf("%-10s %6ld kB, with %ld kB of pictures, %ld kB of sounds and %ld kB of views\n",
                bundle.c_str(), kilobytes(size.BundleSize), kilobytes(size.TextureSize),
                kilobytes(size.SoundSize), kilobytes(size.PrefabSize));
}

int main(int argc, char** argv) {
    try {
        if (argc == 3 && argv[1] == std::string_view("--sheet")) {
            vantrel::Packer("content", "build/art-cache").DrawSheet(argv[2]);
        } else if (argc >= 5 && argc <= 7 && argv[1] == std::string_view("--publish")) {
            vantrel::Packer::Publication publication;
            if (argc > 5) publication.environment = argv[5];
            if (argc > 6) publication.ref = argv[6];
            vantrel::AssetBundleSize all;
            for (const auto& [bundle, size] :
                 vantrel::Packer(argv[2], argv[4]).Publish(argv[3], publication)) {
                Print(bundle, size);
                all.Add(size);
            }
            Print("all", all);
        } else if (argc == 4) {
            vantrel::Packer(argv[1], argv[3]).Pack(argv[2]);
        } else {
            std::fputs(
                "pack_content CONTENT OUTPUT CACHE\n"
                "pack_content --publish CONTENT FOLDER CACHE [ENVIRONMENT [REF]]\n"
                "pack_content --sheet FILE.png\n",
                stderr);
            return 2;
        }
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "error: the content can't be packed: %s\n", failure.what());
        return 1;
    }
}
