#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace vantrel {

/// A moment that the player's record keeps: when a wait ends or has begun, or until when something was
/// bought.
struct StoredTime {
    /// Ticks are those of `ToTicks`, the others milliseconds since 1970. An offer is no wait: one that lies
    /// too far ahead lasts as long as it can, where a wait is over.
    enum class Kind { Ms, Bought, Offer, Midnight, Ticks };

    std::string name;  ///< its own, under which a wait is remembered while the date is wrong
    int64_t& time;
    std::optional<std::chrono::hours> longest;  ///< how far ahead it can ever lie; none for no limit
    Kind kind = Kind::Ms;
};

/// A feature that lets the player wait, or that sells time. It needs nothing but this interface for both to
/// survive a wrong date.
class IKeepsTimes {
public:
    virtual ~IKeepsTimes() = default;

    /// Asked as soon as the record is loaded.
    virtual std::vector<StoredTime> StoredTimes() = 0;
};

}  // namespace vantrel
