#pragma once

#include <deque>
#include <functional>

#include "framework/core/base_service.h"

namespace vantrel {

struct IOServiceConfig : BaseCommonServiceConfig {
    int Interval = 3;  ///< frames from one action to the next
};
BOOST_DESCRIBE_STRUCT(IOServiceConfig, (BaseCommonServiceConfig), (Interval))

/// Spreads work on files over frames, one action at a time. Switched off, it runs each at once; what still
/// waits at the end is dropped.
class IOService : public ConfiguredService<IOServiceConfig> {
public:
    void AddAction(std::function<void()> action);
    void Dispose() override;

protected:
    void Initialize() override;

private:
    std::deque<std::function<void()>> _actionsQueue;
};

}  // namespace vantrel
