#include "game/ground/wing.h"

#include "framework/client/parts.h"
#include "game/ground/language/localization_feature.h"

namespace vantrel {

void OpenLanguage(Parts& parts) {
    parts.AddFeature<LocalizationFeature>(22);
    parts.AddComponents<LanguageToggleView, LocalizationPopupView>();
}

}  // namespace vantrel
