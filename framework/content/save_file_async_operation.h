#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "framework/core/result.h"

namespace vantrel {

class ServiceResolver;

/// Writes a large file on another thread, so that no frame is late, and calls back in a later frame.
class SaveFileAsyncOperation {
public:
    /// Writes the bytes. `isGood` looks at the written file on that thread as well; one that it refuses is
    /// deleted.
    static void SaveAsync(std::string bytes, std::filesystem::path filePath, ServiceResolver& services,
                          Done onComplete, std::function<bool(const std::filesystem::path&)> isGood = {});
};

}  // namespace vantrel
