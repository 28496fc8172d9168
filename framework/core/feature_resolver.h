#pragma once

#include "engine/base/listener.h"
#include "framework/core/service_resolver.h"

namespace vantrel {

class FeatureResolver;

/// One function of the game, such as the shop or a live event, with its state and its flows.
class IFeatureService {
public:
    virtual ~IFeatureService() = default;
    virtual void Init(ServiceResolver& services, FeatureResolver& features, ConfigResolver& configs) = 0;
    virtual void Dispose() = 0;
};

/// Owns all features, found by type. They are registered first and initialised together.
class FeatureResolver : public IService {
public:
    void Init(ServiceResolver& services, ConfigResolver& configs) override;
    bool IsEnabled() const override { return true; }
    void Dispose() override { DisposeAllFeatures(); }

    template <class Key, class Feature>
    Feature& Inject(std::shared_ptr<Feature> feature) {
        if (!_features.Add<Key>(feature)) {
            ReportFailure(*feature, "there is a feature under this key already");
            _refused.push_back(feature);
        }
        return *feature;
    }

    /// Starts all features. One that fails is logged and does not stop the next.
    void InitFeatures();

    /// The feature of that type. None, with an error in the log, when there is none.
    template <class Key>
    Key* Resolve() const {
        Key* feature = _features.Find<Key>();
        if (!feature) ReportMissing(TypeName<Key>());
        return feature;
    }

    /// Every feature that can do this, in the order in which they were registered.
    template <class TInterface>
    std::vector<TInterface*> All() const {
        std::vector<TInterface*> found;
        _features.ForEach([&](IFeatureService& feature) {
            if (auto* able = dynamic_cast<TInterface*>(&feature)) found.push_back(able);
        });
        return found;
    }

    template <class Key>
    void DisposeFeature() {
        Key* feature = Resolve<Key>();
        if (!feature) return;
        feature->Dispose();
        _features.Remove<Key>();
    }
    void DisposeAllFeatures();

private:
    static void ReportFailure(const IFeatureService& feature, std::string_view failure);
    static void ReportMissing(std::string_view name);

    ServiceResolver* _services = nullptr;
    ConfigResolver* _configs = nullptr;
    TypedRegistry<IFeatureService> _features;
    std::vector<std::shared_ptr<IFeatureService>> _refused;
};

/// The base of every feature.
class BaseFeature : public IFeatureService, public Listener {
public:
    void Init(ServiceResolver& services, FeatureResolver& features, ConfigResolver& configs) final;
    void Dispose() override { StopListening(); }

protected:
    virtual void Initialize() {}

    template <class T>
    T* GetService() const {
        return _services ? _services->Resolve<T>() : nullptr;
    }
    template <class T>
    T* GetFeature() const {
        return _features ? _features->Resolve<T>() : nullptr;
    }
    ServiceResolver* Services() const { return _services; }
    FeatureResolver* Features() const { return _features; }
    ConfigResolver* Configs() const { return _configs; }

private:
    ServiceResolver* _services = nullptr;
    FeatureResolver* _features = nullptr;
    ConfigResolver* _configs = nullptr;
};

}  // namespace vantrel
