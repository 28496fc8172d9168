#pragma once

namespace vantrel {

/// Notices when programs have to wait for memory. On systems that do not report this, it never does.
class MemoryPressure {
public:
    MemoryPressure();
    ~MemoryPressure();
    MemoryPressure(const MemoryPressure&) = delete;

    /// Whether memory has become scarce since the last call, which may be one in each frame.
    bool HasRisen() const;

private:
    int _file = -1;
};

}  // namespace vantrel
