#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "framework/core/feature_resolver.h"

namespace vantrel {

class Preferences;
class Runtime;

/// What a game is made of, for dependency injection: each of its rooms adds its own parts, and the client
/// puts them together.
///
/// Services start first, then features, both by their `order`. It counts through the whole game, whatever
/// room a part comes from; a part may rely on those with a lower one while it starts.
class Parts {
public:
    /// The order of features on which no other one relies: after all others, as they were added.
    static constexpr int AtTheEnd = std::numeric_limits<int>::max();

    /// Adds component classes that view files may name.
    template <class... TComponents>
    void AddComponents() {
        (_components.push_back(&ClassOf<TComponents>()), ...);
    }

    /// Makes a part. One that remembers something by itself gets the preferences for it; nothing else is
    /// handed over here.
    template <class T>
    static std::shared_ptr<T> Make(Runtime& runtime, const ServiceResolver&) {
        if constexpr (std::is_constructible_v<T, Preferences&>)
            return std::make_shared<T>(PreferencesOf(runtime));
        else
            return std::make_shared<T>();
    }

    template <class TService>
    using Maker = std::shared_ptr<TService> (*)(Runtime&, const ServiceResolver&);

    /// Adds a service, which others find as a `Key`.
    template <class Key, class TService = Key>
    void AddService(int order, std::type_identity_t<Maker<TService>> make = Make<TService>) {
        _services.push_back({order, [make](Runtime& runtime, ServiceResolver& services) {
                                 services.Inject<Key>(make(runtime, services));
                             }});
    }

    /// A new feature needs no number, unless it has to start before others.
    template <class TFeature>
    void AddFeature(int order = AtTheEnd) {
        _features.push_back({order, [](Runtime& runtime, ServiceResolver& services) {
                                 services.Find<FeatureResolver>()->Inject<TFeature>(
                                     Make<TFeature>(runtime, services));
                             }});
    }

    const std::vector<const ComponentClass*>& Components() const { return _components; }
    /// Makes all services and features. Services start with that, the features when their resolver says so.
    void Inject(Runtime& runtime, ServiceResolver& services) const;

private:
    struct Part {
        int order;
        std::function<void(Runtime&, ServiceResolver&)> inject;
    };

    static Preferences& PreferencesOf(Runtime& runtime);

    std::vector<const ComponentClass*> _components;
    std::vector<Part> _services, _features;
};

}  // namespace vantrel
