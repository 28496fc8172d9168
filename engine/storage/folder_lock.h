#pragma once

#include <chrono>
#include <filesystem>
#include <string>
#include <vector>

namespace vantrel {

/// Keeps a data folder for one game, since two would write over what the other has saved. A second game finds
/// it taken, and can leave a message for the first.
///
/// People hand each other their saved games, and one may hold symlinks that lead to other files of the
/// player: the game would write over them, delete them, or send them along. So symlinks are removed wherever
/// the game works in the folder. The folder itself may be one.
///
/// The lock ends with the process, however that ends. In a folder that can't be written nothing is locked.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    bool IsTaken() const { return _isTaken; }
    void LeaveMessage(const std::string& message) const;
    /// Waits until the first game has taken the messages, or has ended and left the folder to this one. False
    /// when neither comes: that game hangs.
    bool AwaitAnswer(std::chrono::milliseconds patience);
    /// The messages that others have left since the last call. It is cheap enough for every frame.
    std::vector<std::string> TakeMessages();

private:
    /// False while another game has the folder.
    bool TryLock() const;
    bool Empty() const;

    int _file = -1;
    bool _isTaken = false;
    std::string _begun;  ///< a message whose end has not come yet
};

}  // namespace vantrel
