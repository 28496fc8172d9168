#pragma once

namespace vantrel {

/// The feature that knows what is being played. Letters that can wait don't take time away from a play.
class IPlayClock {
public:
    virtual ~IPlayClock() = default;
    virtual bool IsAgainstTheClock() const = 0;
};

}  // namespace vantrel
