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
        if (!IsThere(path)) continue;
        auto text = ReadFile(path);
        if (!text && !IsNoFile(path))
            throw std::runtime_error(
                "Your saved game can't be opened. Try again in a moment, or look whether you may read this "
                "file: " +
                path.string());
        if (text && makesSense(*text)) {
            _isSound = path == _path;
            if (!_isSound) {
                LogWarning("the previous " + _path.filename().string() + " is used");
                return Found::Previous;
            }
            _text = std::move(*text);
            return Found::Newest;
        }
        wasThereAny = true;
        PutAside(path);
    }
    return wasThereAny ? Found::OnlyUnreadable : Found::Nothing;
}

bool KeptFile::KeepOthers() {
    if (!IsThere(_path)) return true;
    auto there = ReadFile(_path);
    if (there == _text) return true;
    const fs::path aside = NameAside(_path, ".other");
    if (!there || !KeepAs(_path, aside)) {
        LogError("can't write " + _path.filename().string() +
                 ": what somebody else has put there can't be kept");
        return false;
    }
    LogWarning("somebody else has written " + _path.filename().string() + "; that now lies in " +
               aside.string());
    _text = std::move(*there);
    _isSound = false;
    return true;
}

bool KeptFile::Write(std::string_view text) {
    if (_path.empty()) return true;
    if (!KeepOthers()) return false;
    const bool isSafe = WriteFile(_path, text, _isSound ? Previous() : fs::path());
    // It may be there, and only not yet safe from a power cut.
    if (isSafe || ReadFile(_path) == text) {
        _isSound = true;
        _text = text;
    }
    return isSafe;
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
