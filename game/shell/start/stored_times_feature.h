#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/records/type_of.h"
#include "framework/core/feature_resolver.h"
#include "framework/flow/time_utils.h"
#include "game/ground/clock/stored_time.h"

namespace vantrel {

/// What had to be waited for, and what was bought, when the date was set back.
struct KeptWaits {
    int64_t since = 0;  ///< the date that it was set back to
    int64_t until = 0;  ///< the date is right again from then on
    std::map<std::string, int64_t> byName;
};
BOOST_DESCRIBE_STRUCT(KeptWaits, (), (since, until, byName))

/// Sets right what was saved while the device's date was wrong. Without a time server the game goes by that
/// date; when it is right again, nothing may be locked, cut short or come twice.
///
/// A record that was saved at a time which is still to come tells that the date has been set back. What had
/// not ended then lasts as long as it did; anything else that lies further ahead than it ever can counts as
/// now. Whoever then sets the date forward again waits as long as before.
class StoredTimesFeature : public BaseFeature {
public:
    /// Sets the times right. `passed` is how long it really was since then, in milliseconds, if anybody
    /// knows.
    static void SetRight(const std::vector<StoredTime>& times, UnixMs savedAt, UnixMs now,
                         std::optional<int64_t> passed = {});
    /// Notes the waits before the times are set right. Only who is known to have set the date forward waits
    /// for more. What was bought lasts as long as before also where nobody knows.
    static void KeepWaits(const std::vector<StoredTime>& times, KeptWaits& kept, UnixMs savedAt, UnixMs now,
                          std::optional<int64_t> passed);

protected:
    void Initialize() override;
};

}  // namespace vantrel
