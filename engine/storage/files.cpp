#include "engine/storage/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fstream>

#include "engine/base/log.h"

namespace vantrel {

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    // Some files, such as those in /proc, say that they are empty and are not.
    const size_t part = std::filesystem::file_size(path, error) + 4096;
    std::string text;
    while (file) {
        const size_t end = text.size();
        text.resize(end + part);
        file.read(text.data() + end, static_cast<std::streamsize>(part));
        text.resize(end + static_cast<size_t>(file.gcount()));
    }
    if (file.bad()) return std::nullopt;
    return text;
}

bool IsThere(const std::filesystem::path& path) {
    std::error_code error;
    return std::filesystem::symlink_status(path, error).type() != std::filesystem::file_type::not_found;
}

namespace {

constexpr mode_t ForOwner = 0600, ForAll = 0644;

bool WriteAll(const std::filesystem::path& path, std::string_view text, mode_t mode) {
    // A new file, not one that is there: that may be a link to something else.
    unlink(path.c_str());
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, ForOwner);
    if (file < 0) return false;
    if (mode != ForOwner) (void)!fchmod(file, mode);  // some file systems have no permissions
    while (!text.empty()) {
        const ssize_t written = write(file, text.data(), text.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) break;
        text.remove_prefix(static_cast<size_t>(written));
    }
    const bool isWhole = text.empty() && fdatasync(file) == 0;
    return close(file) == 0 && isWhole;
}

/// Unlike the standard library's copy it doesn't fail on file systems without permissions.
bool Copy(const std::filesystem::path& from, const std::filesystem::path& to) {
    const std::optional<std::string> text = ReadFile(from);
    return text && WriteAll(to, *text, ForOwner);
}

/// Syncs a folder's entries to the disk. Until then a power cut brings back the files that had these names.
bool SyncFolder(const std::filesystem::path& folder) {
    const int file = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0) return false;
    const bool isDone = fsync(file) == 0 || errno == EINVAL;  // some file systems can't
    return close(file) == 0 && isDone;
}

bool Fail(const std::filesystem::path& path, int error) {
    LogError("can't write " + path.filename().string() + ": " + std::strerror(error));
    return false;
}

bool Write(const std::filesystem::path& path, std::string_view text, mode_t mode,
           const std::filesystem::path& previous) {
    std::error_code ignored;
    std::filesystem::create_directories(path.parent_path(), ignored);
    std::filesystem::path beside = path;
    beside += ".new";
    if (!WriteAll(beside, text, mode)) {
        const int error = errno;
        std::filesystem::remove(beside, ignored);
        return Fail(path, error);
    }
    if (!previous.empty()) KeepAs(path, previous);  // there is none before the first time
    const bool isThere = rename(beside.c_str(), path.c_str()) == 0 && SyncFolder(path.parent_path());
    return isThere || Fail(path, errno);
}

}  // namespace

bool WriteFile(const std::filesystem::path& path, std::string_view text,
               const std::filesystem::path& previous) {
    return Write(path, text, ForOwner, previous);
}

bool WriteSharedFile(const std::filesystem::path& path, std::string_view text) {
    return Write(path, text, ForAll, {});
}

bool KeepAs(const std::filesystem::path& path, const std::filesystem::path& name) {
    std::filesystem::path kept = name;
    kept += ".new";
    std::error_code ignored;
    std::filesystem::remove(kept, ignored);
    const bool isDone = (link(path.c_str(), kept.c_str()) == 0 || Copy(path, kept)) &&
                        rename(kept.c_str(), name.c_str()) == 0;
    if (!isDone) std::filesystem::remove(kept, ignored);
    return isDone;
}

std::filesystem::path NameAside(const std::filesystem::path& path, const std::string& ending) {
    constexpr int most = 9;
    std::filesystem::path name = path;
    name += ending;
    for (int number = 2; number <= most && IsThere(name); ++number) {
        name = path;
        name += ending + std::to_string(number);
    }
    return name;
}

std::filesystem::path TemporaryFolder() {
    std::error_code error;
    const std::filesystem::path folder = std::filesystem::temp_directory_path(error);
    return error ? "/tmp" : folder;
}

}  // namespace vantrel
