#pragma once

#include <vector>

#include "engine/base/event.h"
#include "framework/core/base_service.h"
#include "framework/platform/device_service.h"

namespace vantrel {

class Input;

enum class BackHandlePriority { API = 0, Popup = 1, FSM = 2 };  ///< the smaller one is asked first
enum class BackHandleResult { Skipped = 0, Handled = 1 };

class IBackHandleFeatureListener {
public:
    virtual ~IBackHandleFeatureListener() = default;
    virtual BackHandleResult OnBackButtonPressed() = 0;
};

struct BackHandleServiceConfig : BaseServiceConfig {
    std::vector<PlatformType> AllowedPlatforms{PlatformType::All};
};
BOOST_DESCRIBE_STRUCT(BackHandleServiceConfig, (BaseServiceConfig), (AllowedPlatforms))

/// Gives the back key to one listener: the most urgent one that wants it, and of equals the latest.
/// Switched off, or on a platform that is not allowed, it keeps its listeners and the key does nothing.
class BackHandleService : public BaseService {
public:
    explicit BackHandleService(Input& input) : _input(input) {}

    /// Adds a listener, in place of its earlier registration.
    void Register(IBackHandleFeatureListener& listener, BackHandlePriority priority);
    void Unregister(IBackHandleFeatureListener& listener);
    /// Does what the back key does. While somebody types, it only ends that.
    void Press();

    void Dispose() override;

protected:
    void Initialize() override;

private:
    struct Data {
        IBackHandleFeatureListener* listener;
        BackHandlePriority priority;
    };

    Input& _input;
    std::vector<Data> _data;  ///< in the order in which they are asked
    Subscription _updates;
};

}  // namespace vantrel
