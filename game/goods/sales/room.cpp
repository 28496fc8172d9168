/*
 * Registers the three kinds of sale, each with a number of its own, and the two views that belong
 * to sales.
 */
#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/sales/sale_feature.h"
#include "game/goods/sales/sale_popup.h"

namespace vantrel {

void OpenSales(Parts& parts) {
    parts.AddFeature<StarterSaleFeature>(37);
    parts.AddFeature<BlossomSaleFeature>(38);
    parts.AddFeature<LunarSaleFeature>(39);
    parts.AddComponents<SalePopupView, SalesLobbyButtonView>();
}

}  // namespace vantrel
