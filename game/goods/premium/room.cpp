#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/premium/premium_feature.h"

namespace vantrel {

void OpenPremium(Parts& parts) { parts.AddFeature<PremiumFeature>(21); }

}  // namespace vantrel
