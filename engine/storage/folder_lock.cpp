#include "engine/storage/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/base/log.h"
#include "engine/device/link_value.h"
#include "engine/storage/files.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

/// What the game writes to or deletes in the data folder, and the reports that it sends. Nothing else there
/// is looked at, since a player may have chosen a folder that holds other things, too.
constexpr const char* OwnNames[] = {"AssetBundles", "Logs", "crash.txt", "editor", "server"};

/// Whether something is a link, or else neither file nor folder, such as a pipe.
bool IsLink(const fs::path& path) {
    std::error_code error;
    const fs::file_status status = fs::symlink_status(path, error);
    return fs::is_symlink(status) || fs::is_other(status);
}

void RemoveLinks(const fs::path& data) {
    std::vector<fs::path> links;
    std::error_code error;
    for (const char* name : OwnNames) {
        if (IsLink(data / name)) {
            links.push_back(data / name);
            continue;
        }
        for (const auto& entry : fs::directory_iterator(data / name, error)) {
            if (IsLink(entry)) links.push_back(entry);
        }
    }
    for (const fs::path& link : links) {
        LogWarning("symlink removed, since it leads out of the data folder: " + link.string());
        fs::remove(link, error);
    }
}

/// Whether a file holds only what games leave there for each other: empty lines, and links.
bool HoldsMessages(const fs::path& lock) {
    const std::string text = ReadFile(lock).value_or("");
    return text.empty() || text.starts_with('\n') || text.starts_with(GameScheme);
}

/// Moves aside whatever bears the lock's name and isn't a lock: a file of its own, with no other name
/// elsewhere. False when it stays there.
bool MakeRoomForLock(const fs::path& lock) {
    std::error_code error;
    const fs::file_type type = fs::symlink_status(lock, error).type();
    if (type == fs::file_type::not_found) return true;
    if (type == fs::file_type::regular && fs::hard_link_count(lock, error) == 1 && HoldsMessages(lock))
        return true;
    if (error) return false;
    const fs::path aside = NameAside(lock, ".aside");
    fs::rename(lock, aside, error);
    if (!error) LogWarning("moved, since the game needs its name: it now lies in " + aside.string());
    return !error;
}

}  // namespace

FolderLock::FolderLock(const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    RemoveLinks(folder);
    if (MakeRoomForLock(folder / "lock"))
        _file = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_APPEND | O_CLOEXEC | O_NOFOLLOW, 0600);
    if (_file < 0) {
        LogWarning(std::string("can't open the data folder's lock file: ") + std::strerror(errno));
        return;
    }
    _isTaken = !TryLock();
}

FolderLock::~FolderLock() {
    if (_file >= 0) close(_file);
}

bool FolderLock::TryLock() const {
    if (flock(_file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
    // Removes messages that were left for a game that has ended.
    if (!Empty()) LogWarning(std::string("can't truncate the lock file: ") + std::strerror(errno));
    return true;
}

bool FolderLock::Empty() const { return ftruncate(_file, 0) == 0 && lseek(_file, 0, SEEK_SET) == 0; }

void FolderLock::LeaveMessage(const std::string& message) const {
    const std::string line = message + '\n';
    if (write(_file, line.data(), line.size()) != static_cast<ssize_t>(line.size()))
        LogWarning("the running game can't get a message: " + message);
}

bool FolderLock::AwaitAnswer(std::chrono::milliseconds patience) {
    constexpr std::chrono::milliseconds pause(20);
    for (; patience.count() > 0; patience -= pause) {
        struct stat facts {};
        if (fstat(_file, &facts) == 0 && facts.st_size == 0) return true;
        if (TryLock()) {
            _isTaken = false;
            return true;
        }
        std::this_thread::sleep_for(pause);
    }
    return false;
}

std::vector<std::string> FolderLock::TakeMessages() {
    std::vector<std::string> messages;
    char bytes[1024];
    for (ssize_t count; _file >= 0 && (count = read(_file, bytes, sizeof bytes)) > 0;) {
        for (const char c : std::string_view(bytes, static_cast<size_t>(count))) {
            if (c == '\n') {
                messages.push_back(std::exchange(_begun, {}));
            } else {
                _begun += c;
            }
        }
    }
    // An empty file tells those who have left the messages that they were heard.
    if (!messages.empty() && _begun.empty()) Empty();
    return messages;
}

}  // namespace vantrel
