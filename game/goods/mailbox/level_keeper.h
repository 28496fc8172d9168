#pragma once

namespace vantrel {

/// The feature that keeps the player's level, which support may set right by letter.
class ILevelKeeper {
public:
    virtual ~ILevelKeeper() = default;
    virtual void SetLevel(int level) = 0;
};

}  // namespace vantrel
