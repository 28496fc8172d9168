#pragma once

#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"

namespace vantrel {

/// A feature that is not there yet: it is never active, and has nothing to load.
class FutureFeature : public BaseFeature {
public:
    void Load(Done onComplete) { Report(onComplete); }
};

class CurrencyAnimationEffectFeature : public FutureFeature {};
class TilesFactoryFeature : public FutureFeature {};
class StateTransitionFeature : public FutureFeature {};
class TileMetaGameFeature : public FutureFeature {};

}  // namespace vantrel
