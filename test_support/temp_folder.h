#pragma once

#include <filesystem>
#include <random>
#include <string>

namespace vantrel {

/// An empty folder of its own, gone with this value.
class TempFolder {
public:
    TempFolder()
        : path(std::filesystem::temp_directory_path() /
               ("vantrel_" + std::to_string(std::random_device{}()))) {
        std::filesystem::create_directories(path);
    }
    ~TempFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TempFolder(const TempFolder&) = delete;

    const std::filesystem::path path;
};

}  // namespace vantrel
