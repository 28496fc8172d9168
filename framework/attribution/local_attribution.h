#pragma once

#include "engine/base/ref.h"
#include "framework/attribution/attribution_sdk.h"

namespace vantrel {

class Device;
class ThreadInjector;
class Preferences;

/// Stands in for the outside service. Nobody advertises the game here, so all that it can tell is what stands
/// in the links themselves; it remembers the one that the game was opened with for the first time.
class LocalAttribution : public IAttributionSdk, public Tracked {
public:
    LocalAttribution(Device& device, Preferences& preferences, ThreadInjector& frames)
        : _device(device), _preferences(preferences), _frames(frames) {}

    void Start(const AppsFlyerConfig& config) override;
    std::string DeviceId() const override;
    void GenerateInviteLink(const std::map<std::string, std::string>& parameters) override;

    bool IsReady() const override { return true; }
    void SendEvent(const std::string& name, const Value::Map& parameters) override {
        _events.SendEvent(name, parameters);
    }
    void SetUserId(const std::string& userId) override { _events.SetUserId(userId); }

private:
    void Follow(const std::string& link);
    template <class TEvent, class TAnswer>
    void Answer(TEvent IAttributionSdk::*event, TAnswer answer);

    Device& _device;
    Preferences& _preferences;
    ThreadInjector& _frames;
    LoggedTracking _events{"Attribution"};
    std::string _inviteLinkId;
    Subscription _links;
};

}  // namespace vantrel
