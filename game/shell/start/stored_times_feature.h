#pragma once

#include <chrono>
#include <optional>
#include <vector>

#include "engine/records/type_of.h"
#include "framework/core/feature_resolver.h"
#include "framework/flow/time_utils.h"

namespace vantrel {

/// A moment that the player's record keeps: when a wait ends or has begun, or until when something was
/// bought.
struct StoredTime {
    /// Ticks are 100 ns since the year 1, the others milliseconds since 1970.
    enum class Kind { Ms, Bought, Midnight, Ticks };

    int64_t& time;
    std::optional<std::chrono::hours> longest;  ///< how far ahead it can ever lie; none for no limit
    Kind kind = Kind::Ms;
};

/// How long the waits last that the set-back date has lengthened, in the order of the stored times.
struct KeptWaits {
    int64_t until = 0;  ///< the date is right again from then on
    std::vector<int64_t> times;
};
BOOST_DESCRIBE_STRUCT(KeptWaits, (), (until, times))

/// The end of an event's cycle in the record, and of the one that is on.
struct StoredCycle {
    int64_t& end;
    std::optional<int64_t> current;
};

/// Sets right what was saved while the device's date was wrong. Without a time server the game goes by that
/// date; when it is right again, nothing may be locked, cut short or come twice.
///
/// A record that was saved at a time which is still to come tells that the date has been set back. What had
/// not ended then lasts as long as it did; anything else that lies further ahead than it ever can counts as
/// now. Whoever then sets the date forward again waits as long as before. And a cycle only follows an earlier
/// one: progress from a later one belongs to the one that is on.
class StoredTimesFeature : public BaseFeature {
public:
    /// Sets the times right. `passed` is how long it really was since then, in milliseconds, if anybody
    /// knows.
    static void SetRight(const std::vector<StoredTime>& times, UnixMs savedAt, UnixMs now,
                         std::optional<int64_t> passed = {});
    /// Notes the waits before the times are set right. Only who is known to have set the date forward waits
    /// for more.
    static void KeepWaits(const std::vector<StoredTime>& times, KeptWaits& kept, UnixMs savedAt, UnixMs now,
                          std::optional<int64_t> passed);
    static void SetRight(const std::vector<StoredCycle>& cycles);

protected:
    void Initialize() override;
};

}  // namespace vantrel
