#pragma once

#include <filesystem>

namespace vantrel {

/// Keeps one file from being written, as a full disk does, until there is room again. `WriteFile` begins
/// beside the file, and there it finds a folder that it can't remove.
class FullDisk {
public:
    explicit FullDisk(const std::filesystem::path& file) : _obstacle(file) {
        _obstacle += ".new";
        std::filesystem::create_directories(_obstacle / "full");
    }
    ~FullDisk() { MakeRoom(); }
    FullDisk(const FullDisk&) = delete;

    void MakeRoom() const {
        std::error_code ignored;
        std::filesystem::remove_all(_obstacle, ignored);
    }

private:
    std::filesystem::path _obstacle;
};

}  // namespace vantrel
