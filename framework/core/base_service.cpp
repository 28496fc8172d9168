/*
 * Starts a service at most once and cuts its links to the registries when it is disposed.
 */
#include "framework/core/base_service.h"

namespace vantrel {

void BaseService::Init(ServiceResolver& services, ConfigResolver& configs) {
    if (_isInitialized) return;
    // Set before `IsEnabled`, since a configured service looks up its switch through it. The
    // service registry follows only if the service is on.
    _configs = &configs;
    if (!IsEnabled()) return;
    _services = &services;
    Initialize();
    _isInitialized = true;
}

void BaseService::Dispose() {
    StopListening();
    _services = nullptr;
    _configs = nullptr;
    _isDisposed = true;
}

}  // namespace vantrel
