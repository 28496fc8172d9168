#pragma once

#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"

namespace vantrel {

/// A piece of work that is done once.
class ICommand {
public:
    virtual ~ICommand() = default;
    virtual void Execute(Done operationComplete) = 0;
};

/// A command that reaches services and features. It ends by calling `ExecuteCompleted`, now or later, and has
/// to live until then.
class BaseCommand : public ICommand {
public:
    void Execute(Done operationComplete) final {
        ExecuteCompleted = std::move(operationComplete);
        Execute();
    }

protected:
    virtual void Execute() = 0;

    template <class T>
    T* GetService() const {
        return _services->Resolve<T>();
    }
    template <class T>
    T* GetFeature() const {
        return _features->Resolve<T>();
    }
    Done ExecuteCompleted;

private:
    friend class CommandFactory;
    ServiceResolver* _services = nullptr;
    FeatureResolver* _features = nullptr;
};

/// Makes commands, a new one each time.
class CommandFactory : public IService {
public:
    void Init(ServiceResolver& services, ConfigResolver&) override {
        _services = &services;
        _features = services.Resolve<FeatureResolver>();
    }
    bool IsEnabled() const override { return true; }
    void Dispose() override {}

    template <std::derived_from<BaseCommand> T>
    std::shared_ptr<T> CreateCommand() const {
        auto command = std::make_shared<T>();
        static_cast<BaseCommand&>(*command)._services = _services;
        static_cast<BaseCommand&>(*command)._features = _features;
        return command;
    }

private:
    ServiceResolver* _services = nullptr;
    FeatureResolver* _features = nullptr;
};

}  // namespace vantrel
