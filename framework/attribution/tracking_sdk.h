#pragma once

#include <string>

#include "engine/records/value.h"

namespace vantrel {

/// An outside service that takes events, as far as the game needs it.
class ITrackingSdk {
public:
    virtual ~ITrackingSdk() = default;
    /// Whether it has started, and can take events.
    virtual bool IsReady() const = 0;
    virtual void SendEvent(const std::string& name, const Value::Map& parameters) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
};

/// Stands in for such a service: each call is a line in the log.
class LoggedTracking : public ITrackingSdk {
public:
    explicit LoggedTracking(std::string name) : _name(std::move(name)) {}
    bool IsReady() const override { return true; }
    void SendEvent(const std::string& name, const Value::Map& parameters) override;
    void SetUserId(const std::string& userId) override;

private:
    const std::string _name;
};

}  // namespace vantrel
