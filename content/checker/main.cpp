// check_content CONTENT PACKED
//     tells every slip of the pen in CONTENT, from which PACKED was made: in texts, motions, sounds, settings
//     and views

#include <cstdio>
#include <exception>

#include "content/checker/content_check.h"

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("check_content CONTENT PACKED\n", stderr);
        return 2;
    }
    try {
        const std::vector<std::string> faults = vantrel::ContentCheck::FindFaults(argv[1], argv[2]);
        for (const std::string& fault : faults) std::fprintf(stderr, "%s\n", fault.c_str());
        if (!faults.empty()) return 1;
        for (const std::string& note : vantrel::ContentCheck::FindRewordedTexts(argv[1]))
            std::fprintf(stderr, "%s\n", note.c_str());
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "error: the content can't be checked: %s\n", failure.what());
        return 1;
    }
}
