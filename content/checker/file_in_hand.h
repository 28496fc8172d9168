#pragma once

#include <filesystem>

namespace vantrel {

/// Says which file is being checked. If the game's own code crashes with it, the name is the last thing
/// that is written: a crash tells nothing else.
class FileInHand {
public:
    explicit FileInHand(const std::filesystem::path& file);
    ~FileInHand();
    FileInHand(const FileInHand&) = delete;
};

}  // namespace vantrel
