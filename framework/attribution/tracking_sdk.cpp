#include "framework/attribution/tracking_sdk.h"

#include "engine/records/json.h"
#include "framework/core/debugger.h"

namespace vantrel {

void LoggedTracking::SendEvent(const std::string& name, const Value::Map& parameters) {
    Debugger::Log("[" + _name + "] " + name, ToJson(Value(parameters)));
}

void LoggedTracking::SetUserId(const std::string& userId) {
    Debugger::Log("[" + _name + "] the player is " + userId);
}

}  // namespace vantrel
