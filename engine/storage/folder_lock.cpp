#include "engine/storage/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <string_view>
#include <utility>

#include "engine/base/log.h"

namespace vantrel {

FolderLock::FolderLock(const std::filesystem::path& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    _file = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (_file < 0) {
        LogWarning("the data folder can't be locked");
        return;
    }
    _isTaken = flock(_file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    // Removes messages that were left for a game that has ended.
    if (!_isTaken && ftruncate(_file, 0) != 0) LogWarning("the lock of the data folder can't be emptied");
}

FolderLock::~FolderLock() {
    if (_file >= 0) close(_file);
}

void FolderLock::LeaveMessage(const std::string& message) const {
    const std::string line = message + '\n';
    if (write(_file, line.data(), line.size()) != static_cast<ssize_t>(line.size()))
        LogWarning("the running game can't get a message: " + message);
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
    return messages;
}

}  // namespace vantrel
