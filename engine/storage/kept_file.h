#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace vantrel {

/// A text that must not be lost. The one before it stays beside it as a backup, ".previous", and serves when
/// a crash or a curious player has spoilt the newer one.
///
/// A file that can't be understood never replaces one that can: it is put aside as ".unreadable", in case
/// somebody can repair it. One that can't be opened may be sound all the same, and stays where it is.
class KeptFile {
public:
    enum class Found { Newest, Previous, Nothing, OnlyUnreadable };

    /// Without a path nothing is kept.
    explicit KeptFile(std::filesystem::path path) : _path(std::move(path)) {}

    /// Offers the newest text to `makesSense`, then the one before, until one does. Throws, with a sentence
    /// for the player, when a file is there but can't be opened: to go on would be to begin anew, and to
    /// write over it.
    Found Read(const std::function<bool(const std::string& text)>& makesSense);
    /// Writes a new text. False when that fails; what was there is left as it was. What somebody else has
    /// written there meanwhile, such as a game on another computer that shares the folder, gets a second name
    /// before, ".other".
    bool Write(std::string_view text);
    /// Deletes the text before the newest one, once it holds something that must not be found any more.
    void ForgetPrevious();
    /// Deletes the text and the one before it. False when anything of them is still there.
    bool Delete();

private:
    std::filesystem::path Previous() const;
    /// False when somebody else's text is there and can't be kept.
    bool KeepOthers();

    const std::filesystem::path _path;
    bool _isSound = false;  ///< the file itself, as far as we know
    std::string _text;      ///< what it holds, as far as we know
};

}  // namespace vantrel
