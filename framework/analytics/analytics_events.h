#pragma once

#include <memory>
#include <string>

#include "engine/records/type_of.h"
#include "engine/records/value.h"
#include "framework/core/base_service.h"

namespace vantrel {

/// The events that the framework itself reports; the game reports under names of its own.
enum class EventName {
    app_start = 0,
    app_activated = 1,
    app_deactivated = 2,
    socket_connect = 3,
    disconnected = 4,
    fb_sdk_init = 5,
    fb_share = 6,
    client_exception = 7,
    state_transition = 8,
    popup_loaded = 9,
    popup_closed = 10,
    btn_pressed = 11,
    system_info = 12,
    state_popups_completed = 13,
    low_memory_alert = 14,
    client_restart = 15,
    download_bundle = 16,
    load_bundle = 17,
    client_log = 18,
    signin_options = 19,
    signin = 20,
    ad_started = 21,
    ad_ended = 22
};
BOOST_DESCRIBE_ENUM(EventName, app_start, app_activated, app_deactivated, socket_connect, disconnected,
                    fb_sdk_init, fb_share, client_exception, state_transition, popup_loaded, popup_closed,
                    btn_pressed, system_info, state_popups_completed, low_memory_alert, client_restart,
                    download_bundle, load_bundle, client_log, signin_options, signin, ad_started, ad_ended)

/// How far something has come that is reported: what is begun ends as completed or failed.
enum class EventCategory { intent = 0, completed = 1, failed = 2 };
BOOST_DESCRIBE_ENUM(EventCategory, intent, completed, failed)

class IAnalyticsProvider;

/// Takes note of what happens. Whoever tells it something looks it up with `Find`: it may be missing.
class IAnalyticsService : public BaseService {
public:
    virtual void Emit(EventName name, EventCategory category, Value::Map properties = {}) = 0;
    /// Reports an event under a name of the game's own.
    virtual void Emit(std::string name, EventCategory category, Value::Map properties = {}) = 0;
    /// Sets who sends the events. Until there is somebody, they wait.
    virtual void SetProvider(std::shared_ptr<IAnalyticsProvider> provider) = 0;
};

}  // namespace vantrel
