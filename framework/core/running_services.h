#pragma once

#include "framework/core/service_resolver.h"

namespace vantrel {

/// The services of the client that runs. Scene components are made by view files, so nobody can hand them
/// over.
class RunningServices {
public:
    explicit RunningServices(ServiceResolver& services) { _current = &services; }
    ~RunningServices() { _current = nullptr; }
    RunningServices(const RunningServices&) = delete;

    /// The service of that type. None without such a service, or while no client runs.
    template <class T>
    static T* Find() {
        return _current ? _current->Find<T>() : nullptr;
    }

private:
    inline static ServiceResolver* _current = nullptr;
};

}  // namespace vantrel
