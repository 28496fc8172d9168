#pragma once

#include <memory>
#include <set>
#include <string>
#include <typeindex>

#include "engine/base/type_name.h"
#include "framework/core/typed_registry.h"

namespace vantrel {

class ConfigResolver;
class ServiceResolver;

/// Something that exists once in the application and lives as long as it: sound, popups, requests.
class IService {
public:
    virtual ~IService() = default;

    virtual void Init(ServiceResolver& services, ConfigResolver& configs) = 0;
    virtual bool IsEnabled() const = 0;
    virtual void Dispose() = 0;
};

/// The service locator: owns all services, found by type.
///
/// Until `InitializeServices` has run, only the keys named by `AllowEarlyResolve` can be found; afterwards
/// every key can, and a service that comes later is initialised while it is injected.
class ServiceResolver {
public:
    explicit ServiceResolver(ConfigResolver& configs) : _configs(&configs) {}

    /// Adds a service and gives it back, also when its key is taken; then the first one stays.
    template <class Key, class Service>
    Service& Inject(std::shared_ptr<Service> service) {
        const bool isNew = _services.Add<Key>(service);
        AfterInject(*service, isNew);
        if (!isNew) _refused.push_back(service);
        return *service;
    }

    template <class Key>
    void AllowEarlyResolve() {
        _early.insert(typeid(Key));
    }

    /// The service under a key. None, with an error in the log, when there is none or it may not be asked for
    /// yet.
    template <class Key>
    Key* Resolve() const {
        if (!MayResolve(typeid(Key), TypeName<Key>())) return nullptr;
        Key* service = _services.Find<Key>();
        if (!service) ReportMissing(TypeName<Key>());
        return service;
    }

    /// The service under a key, none and without a word in the log when there is none.
    template <class Key>
    Key* Find() const {
        return _services.Find<Key>();
    }

    void InitializeServices();

    template <class Key>
    void DisposeService() {
        if (Key* service = Resolve<Key>()) {
            DisposeGuarded(*service);
            _services.Remove<Key>();
        }
    }
    void DisposeAllServices();

private:
    void AfterInject(IService& service, bool isNew);
    bool MayResolve(std::type_index key, std::string_view name) const;
    static void ReportMissing(std::string_view name);
    static void DisposeGuarded(IService& service);

    ConfigResolver* _configs;
    TypedRegistry<IService> _services;
    /// Second ones under a taken key: their makers may still use them.
    std::vector<std::shared_ptr<IService>> _refused;
    std::set<std::type_index> _early;
    bool _servicesInitialized = false;
};

}  // namespace vantrel
