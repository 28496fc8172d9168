#include "engine/storage/kept_file.h"

#include "engine/base/log.h"
#include "engine/storage/files.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

fs::path With(fs::path path, const std::string& ending) { return path += ending; }

/// The first ones are the most likely to hold what the player misses: they are not written over.
void PutAside(const fs::path& path) {
    constexpr int most = 9;
    std::error_code error;
    fs::path aside = With(path, ".unreadable");
    for (int number = 2; fs::exists(aside, error) && number <= most; ++number)
        aside = With(path, ".unreadable" + std::to_string(number));
    fs::rename(path, aside, error);
    LogError(path.filename().string() + " can't be read; " +
             (error ? "it can't be put aside: " + error.message() : "it now lies in " + aside.string()));
}

}  // namespace

fs::path KeptFile::Previous() const { return With(_path, ".previous"); }

KeptFile::Found KeptFile::Read(const std::function<bool(const std::string&)>& makesSense) {
    if (_path.empty()) return Found::Nothing;
    bool wasThereAny = false;
    for (const fs::path& path : {_path, Previous()}) {
        std::error_code error;
        if (!fs::exists(path, error)) continue;
        const auto text = ReadFile(path);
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
