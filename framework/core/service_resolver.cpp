/*
 * Brings services up and down around one flag, _servicesInitialized. Before it is set, injected
 * services only wait in the registry; InitializeServices sets it and initialises them in order of
 * arrival, and from then on AfterInject does so at once. Exceptions from Init and Dispose are
 * caught and logged, so one service cannot stop the rest.
 */
#include "framework/core/service_resolver.h"

#include "engine/base/log.h"
#include "framework/core/class_name.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

/// Runs it and answers what went wrong, none when nothing did.
template <class Function>
std::string FailureOf(Function&& function) {
    try {
        function();
        return {};
    } catch (const std::exception& failure) {
        // An empty text means success to the callers, so an exception without a message needs a
        // substitute.
        return *failure.what() ? failure.what() : "failure without a message";
    }
}

}  // namespace

void ServiceResolver::AfterInject(IService& service, bool isNew) {
    std::string failure = isNew ? "" : "there is a service under this key already";
    // A service refused for a taken key is never initialised here, only reported.
    if (isNew && _servicesInitialized) failure = FailureOf([&] { service.Init(*this, *_configs); });
    if (!failure.empty()) {
        Debugger::LogError("Exception trying to add service: " + ClassName(service) +
                           "\nMessage: " + failure);
    }
}

bool ServiceResolver::MayResolve(std::type_index key, std::string_view name) const {
    // An early key may be found before its Init has run, so such a service must be usable in that
    // state.
    if (_servicesInitialized || _early.contains(key)) return true;
    Debugger::LogError("[Service][Resolver] _servicesInitialized == false", name);
    return false;
}

void ServiceResolver::ReportMissing(std::string_view name) {
    Debugger::LogError("[Service][Resolver] service doesn't exist", name);
}

void ServiceResolver::InitializeServices() {
    Log(std::string("[ServiceResolver] InitializeService, _servicesInitialized ") +
        (_servicesInitialized ? "True" : "False"));
    if (_servicesInitialized) return;
    // Set before the loop, so that services can resolve each other from Init; one registered later
    // may not be initialised yet. A nested call returns above.
    _servicesInitialized = true;
    _services.ForEach([this](IService& service) {
        vantrel::Log({.message = "[ServiceResolver] InitializeService", .metaData = ClassName(service)});
        const std::string failure = FailureOf([&] { service.Init(*this, *_configs); });
        // A service that failed stays registered, so Resolve still hands it out.
        if (failure.empty()) return;
        Debugger::LogError("Exception trying to initialize service: " + ClassName(service) +
                           "\nMessage: " + failure);
    });
}

void ServiceResolver::DisposeGuarded(IService& service) {
    try {
        service.Dispose();
    } catch (const std::exception& failure) {
        Debugger::LogException(failure);
    }
}

void ServiceResolver::DisposeAllServices() {
    _services.ForEach([](IService& service) { DisposeGuarded(service); });
    // Clearing waits until every Dispose has run, as one may still look up another service.
    _services.Clear();
    _refused.clear();
}

}  // namespace vantrel
