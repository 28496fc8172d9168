#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/storage/kept_file.h"

namespace vantrel {

/// Keys and tokens of the player, apart from the settings, which are shown, logged and sent along. They lie
/// in a file that only its owner can read.
///
/// Everything is written at once. What is forgotten is gone from the copy beside the file, too. What could
/// not be written, since the disk was full, waits for somebody to try again, or for the end of the game.
class ProtectedStorage {
public:
    /// Without a file they last as long as this object.
    explicit ProtectedStorage(std::filesystem::path file = {});
    ~ProtectedStorage() { TryAgain(); }
    ProtectedStorage(const ProtectedStorage&) = delete;

    bool Has(std::string_view key) const { return _secrets.contains(key); }
    /// The secret under a key, empty when there is none.
    std::string Read(std::string_view key) const;
    /// Keeps a secret under a key. False when it could not be written.
    bool Keep(const std::string& key, std::string secret);
    /// What another computer has left in a shared folder, as ".other", may still hold the secret.
    void Forget(std::string_view key);
    /// Writes what could not be written before. It costs nothing when there is nothing.
    void TryAgain() {
        if (!_isWritten) Write();
    }

private:
    bool Write();

    KeptFile _file;
    std::map<std::string, std::string, std::less<>> _secrets;
    bool _isWritten = true;    ///< all that was kept or forgotten
    bool _isForgotten = true;  ///< in the copy beside the file, too
};

}  // namespace vantrel
