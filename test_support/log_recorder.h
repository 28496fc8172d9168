#pragma once

#include <string>
#include <vector>

#include "engine/base/log.h"

namespace vantrel {

/// Keeps what is logged while it lives, so that a test can read it.
class LogRecorder {
public:
    struct Line {
        LogType type;
        std::string message;
    };

    LogRecorder() {
        SetLogListener([this](const LogLine& line) {
            std::string text(line.message);
            if (!line.metaData.empty()) text.append("\n").append(line.metaData);
            lines.push_back({line.type, text});
        });
    }
    ~LogRecorder() { SetLogListener({}); }
    LogRecorder(const LogRecorder&) = delete;

    /// How many lines of this type hold the text.
    int Count(LogType type, std::string_view text = {}) const {
        int count = 0;
        for (const Line& line : lines)
            count += line.type == type && line.message.find(text) != std::string::npos;
        return count;
    }

    std::vector<Line> lines;
};

}  // namespace vantrel
