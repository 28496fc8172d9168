#include "game/shell/wing.h"

#include "framework/client/parts.h"
#include "framework/platform/vibration_service.h"
#include "game/shell/start/pre_loader_feature.h"
#include "game/shell/start/pre_loader_view.h"
#include "game/shell/start/privacy_policy_popup.h"
#include "game/shell/start/stored_times_feature.h"

namespace vantrel {

void OpenStart(Parts& parts) {
    parts.AddService<VibrationService>(10);
    parts.AddFeature<PreLoaderFeature>(1);
    // Before all others that listen to the record.
    parts.AddFeature<StoredTimesFeature>(4);
    parts.AddComponents<PreLoaderView, PrivacyPolicyPopupView>();
}

}  // namespace vantrel
