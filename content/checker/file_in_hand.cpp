#include "content/checker/file_in_hand.h"

#include <unistd.h>

#include <csignal>
#include <string>

namespace vantrel {

namespace {

std::string lastWords;  ///< lies ready, since a program that has crashed can't put it together any more

void SayLastWords(int signal) {
    (void)!write(STDERR_FILENO, lastWords.data(), lastWords.size());
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

}  // namespace

FileInHand::FileInHand(const std::filesystem::path& file) {
    lastWords = file.string() + ": the game crashes with this, or with a view that it uses\n";
    for (const int signal : {SIGSEGV, SIGABRT, SIGBUS, SIGFPE}) {
        const auto before = std::signal(signal, SayLastWords);
        // A tool that looks for faults in memory has more to tell.
        if (before != SIG_DFL && before != SayLastWords) std::signal(signal, before);
    }
}

FileInHand::~FileInHand() { lastWords.clear(); }

}  // namespace vantrel
