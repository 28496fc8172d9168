// pack_content CONTENT OUTPUT CACHE
//     makes the game's bundles out of the texts in CONTENT; what has been drawn once is kept in CACHE
// pack_content --sheet FILE.png
//     draws every sprite with its name; for people in the project's folder

#include <cstdio>
#include <exception>
#include <string_view>

#include "content/packer/packer.h"

int main(int argc, char** argv) {
    try {
        if (argc == 3 && argv[1] == std::string_view("--sheet")) {
            vantrel::Packer("content", "build/art-cache").DrawSheet(argv[2]);
        } else if (argc == 4) {
            vantrel::Packer(argv[1], argv[3]).Pack(argv[2]);
        } else {
            std::fputs(
                "pack_content CONTENT OUTPUT CACHE\n"
                "pack_content --sheet FILE.png\n",
                stderr);
            return 2;
        }
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "error: the content can't be packed: %s\n", failure.what());
        return 1;
    }
}
