#pragma once

#include "engine/base/listener.h"
#include "engine/base/log.h"
#include "engine/base/type_name.h"
#include "framework/core/config_resolver.h"
#include "framework/core/service_resolver.h"

namespace vantrel {

/// The base of nearly all services. One that is switched off stays registered, so that callers find it, but
/// its `Initialize` never runs and it has no registry: its methods must then do nothing.
class BaseService : public IService, public Listener {
public:
    void Init(ServiceResolver& services, ConfigResolver& configs) final;
    bool IsEnabled() const override { return true; }
    void Dispose() override;

    bool IsInitialized() const { return _isInitialized; }
    bool IsDisposed() const { return _isDisposed; }

protected:
    virtual void Initialize() {}

    /// The service of that type. None without a registry, and with an error in the log when there is no such
    /// service.
    template <class T>
    T* GetService() const {
        return _services ? _services->Resolve<T>() : nullptr;
    }
    ServiceResolver* Services() const { return _services; }
    ConfigResolver* Configs() const { return _configs; }

private:
    ServiceResolver* _services = nullptr;
    ConfigResolver* _configs = nullptr;
    bool _isInitialized = false;
    bool _isDisposed = false;
};

/// A service that its configuration asset switches on.
template <class TConfig>
class ConfiguredService : public BaseService {
public:
    bool IsEnabled() const override {
        const TConfig* config = GetConfig();
        if (!config) LogError("Failed getting config for: " + std::string(TypeName<TConfig>()));
        return config && config->IsOn();
    }

protected:
    const TConfig* GetConfig() const {
        return Configs() ? Configs()->template GetConfig<TConfig>() : nullptr;
    }
    /// The configuration. A service that lacks its asset gets the usual values.
    const TConfig& Config() const {
        static const TConfig usual;
        const TConfig* config = GetConfig();
        return config ? *config : usual;
    }
};

}  // namespace vantrel
