#pragma once

#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

struct UpdateSettings;

enum class UpdateType { None = 0, Forced = 1, Optional = 2 };

/// Tells from the server's settings whether this version of the game must or may be replaced by a newer one.
class GameUpdateFeature : public BaseFeature {
public:
    /// Whether there is an update for this player. False below the update's level, where nobody is asked; the
    /// type is told all the same.
    bool IsUpdateAvailable(UpdateType& updateType) const;
    /// Asks for an update that the game needs. There is no way past it.
    void ShowForceUpdatePopup() { Show(UpdateType::Forced, {}); }
    void ShowOptionalUpdatePopup(Done onClose) { Show(UpdateType::Optional, std::move(onClose)); }

private:
    void Show(UpdateType type, Done onClose);
};

/// Which update these settings ask for, and whether the player is to hear of it. A forced one hides an
/// optional one, even from players below its level.
bool IsUpdateAvailable(const UpdateSettings& settings, int currentLevel, UpdateType& updateType);

class UpdatePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _updateButton;

    BOOST_DESCRIBE_CLASS(UpdatePopupView, (BasePopupView), (_updateButton), (), ())
};

/// Asks for an update. Its button leads to the store, and the popup stays.
class UpdatePopupController : public BasePopupController<UpdatePopupView> {
public:
    explicit UpdatePopupController(const NamedView& view) { Use(view); }

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
