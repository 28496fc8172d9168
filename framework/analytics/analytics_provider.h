#pragma once

#include <span>
#include <string_view>

#include "engine/records/value.h"
#include "framework/core/result.h"

namespace vantrel {

/// The game's part in the analytics.
class IAnalyticsProvider {
public:
    virtual ~IAnalyticsProvider() = default;

    /// Whether the server takes events yet. They wait until then.
    virtual bool IsReady() const = 0;
    /// Brings events to the server; they are only there during the call. Those of a failure are offered
    /// again, with the same "id" each.
    virtual void Send(std::span<const Value> events, Done done) = 0;
    /// The property that the game gives under this key at the moment, none when it knows nothing.
    virtual Value GetProperty(std::string_view key) const = 0;
};

}  // namespace vantrel
