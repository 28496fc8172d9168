#include "engine/storage/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <fstream>

#include "engine/base/log.h"

namespace vantrel {

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::string text(std::istreambuf_iterator<char>(file), {});
    if (file.bad()) return std::nullopt;
    return text;
}

namespace {

bool WriteAll(const std::filesystem::path& path, std::string_view text) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    while (!text.empty()) {
        const ssize_t written = write(file, text.data(), text.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) break;
        text.remove_prefix(static_cast<size_t>(written));
    }
    const bool isWhole = text.empty() && fdatasync(file) == 0;
    return close(file) == 0 && isWhole;
}

}  // namespace

bool WriteFile(const std::filesystem::path& path, std::string_view text,
               const std::filesystem::path& previous) {
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    std::filesystem::path beside = path;
    beside += ".new";
    if (WriteAll(beside, text)) {
        if (!previous.empty()) {
            // By a second name, so that the file itself is never missing. There is none before the first
            // time.
            std::filesystem::path kept = previous;
            kept += ".new";
            std::filesystem::remove(kept, error);
            std::filesystem::create_hard_link(path, kept, error);
            if (!error) std::filesystem::rename(kept, previous, error);
        }
        std::filesystem::rename(beside, path, error);
        if (!error) return true;
    } else {
        error = std::error_code(errno, std::generic_category());
        std::error_code ignored;
        std::filesystem::remove(beside, ignored);
    }
    LogError("can't write " + path.filename().string() + ": " + error.message());
    return false;
}

}  // namespace vantrel
