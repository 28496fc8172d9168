#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace vantrel {

/// Keeps a data folder for one game, since two would write over what the other has saved. A second game finds
/// it taken, and can leave a message for the first.
///
/// The lock ends with the process, however that ends. In a folder that can't be written nothing is locked.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    bool IsTaken() const { return _isTaken; }
    void LeaveMessage(const std::string& message) const;
    /// The messages that others have left since the last call. It is cheap enough for every frame.
    std::vector<std::string> TakeMessages();

private:
    int _file = -1;
    bool _isTaken = false;
    std::string _begun;  ///< a message whose end has not come yet
};

}  // namespace vantrel
