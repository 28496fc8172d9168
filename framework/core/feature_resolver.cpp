/*
 * Starts and ends the features that the resolver owns. Init only keeps the two resolvers;
 * InitFeatures dereferences them, so it must run later, and it hands them to each feature, where
 * BaseFeature stores them for its helpers.
 */
#include "framework/core/feature_resolver.h"

#include "framework/core/class_name.h"
#include "framework/core/debugger.h"

namespace vantrel {

void FeatureResolver::Init(ServiceResolver& services, ConfigResolver& configs) {
    _services = &services;
    _configs = &configs;
}

void FeatureResolver::ReportFailure(const IFeatureService& feature, std::string_view failure) {
    Debugger::LogError("Exception trying to add feature: " + ClassName(feature) +
                       "\nMessage: " + std::string(failure));
}

void FeatureResolver::ReportMissing(std::string_view name) {
    Debugger::LogError("Failed resolving feature: " + std::string(name));
}

void FeatureResolver::InitFeatures() {
    // The registry is walked by index, so a feature injected by another's Init is started in this
    // same pass.
    _features.ForEach([this](IFeatureService& feature) {
        try {
            feature.Init(*_services, *this, *_configs);
        } catch (const std::exception& failure) {
            ReportFailure(feature, failure.what());
            Debugger::LogException(failure);
        }
    });
}

void FeatureResolver::DisposeAllFeatures() {
    _features.ForEach([](IFeatureService& feature) { feature.Dispose(); });
    // Released only after all were disposed, so a Dispose can still reach the other features.
    _features.Clear();
    _refused.clear();
}

void BaseFeature::Init(ServiceResolver& services, FeatureResolver& features, ConfigResolver& configs) {
    _services = &services;
    _features = &features;
    _configs = &configs;
    // Comes last, so that an override can already use GetService, GetFeature and Configs.
    Initialize();
}

}  // namespace vantrel
