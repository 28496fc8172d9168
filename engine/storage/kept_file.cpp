#include "engine/storage/kept_file.h"

#include <stdexcept>

#include "engine/base/log.h"
#include "engine/storage/files.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

fs::path With(fs::path path, const std::string& ending) { return path += ending; }

void PutAside(const fs::path& path) {
    std::error_code error;
    const fs::path aside = NameAside(path, ".unreadable");
    fs::rename(path, aside, error);
    LogError(path.filename().string() + " can't be read; " +
             (error ? "it can't be put aside: " + error.message() : "it now lies in " + aside.string()));
}

/// Whether something else than a file bears the name, such as a folder.
bool IsNoFile(const fs::path& path) {
    std::error_code error;
    const fs::file_status status = fs::status(path, error);
    return !error && (fs::is_directory(status) || fs::is_other(status));
}

}  // namespace

fs::path KeptFile::Previous() const { return With(_path, ".previous"); }

KeptFile::Found KeptFile::Read(const std::function<bool(const std::string&)>& makesSense) {
    if (_path.empty()) return Found::Nothing;
    bool wasThereAny = false;
    for (const fs::path& path : {_path, Previous()}) {
        std::error_code error;
        // Only this means that there is nothing. A link that leads nowhere may do so for a moment.
        if (fs::symlink_status(path, error).type() == fs::file_type::not_found) continue;
        const auto text = ReadFile(path);
        if (!text && !IsNoFile(path))
            throw std::runtime_error(
                "Your saved game can't be opened. Try again in a moment, or look whether you may read this "
                "file: " +
                path.string());
        if (text && makesSense(*text)) {
            _isSound = path == _path;
            if (_isSound) return Found::Newest;
            LogWarning("the previous " + _path.filename().string() + " is used");
            return Found::Previous;
        }
        wasThereAny = true;
        PutAside(path);
    }
    return wasThereAny ? Found::OnlyUnreadable : Found::Nothing;
}

bool KeptFile::Write(std::string_view text) {
    if (_path.empty()) return true;
    if (!WriteFile(_path, text, _isSound ? Previous() : fs::path())) return false;
    _isSound = true;
    return true;
}

void KeptFile::ForgetPrevious() {
    std::error_code error;
    fs::remove(Previous(), error);
}

bool KeptFile::Delete() {
    if (_path.empty()) return true;
    ForgetPrevious();
    std::error_code error;
    fs::remove(_path, error);
    _isSound = false;
    return !error;
}

}  // namespace vantrel
