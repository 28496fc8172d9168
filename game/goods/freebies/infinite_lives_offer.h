#pragma once

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/localized_text.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/ground/clock/stored_time.h"

namespace vantrel {

struct InfiniteLivesItemConfig : BaseFeatureConfig {
    int unlockAtLevel = 20;
};
BOOST_DESCRIBE_STRUCT(InfiniteLivesItemConfig, (BaseFeatureConfig), (unlockAtLevel))

/// Offers half an hour of infinite lives for an advertisement, to those who are short of lives: once a day,
/// and only once however long the game runs.
class InfiniteLivesOffer : public BaseFeature, public ILobbyPopupSource, public IKeepsTimes {
public:
    void CheckAndShowPopup() override;
    LobbyTurn Turn() const override { return LobbyTurn::InfiniteLives; }
    bool WaitsForBetterMoment() const override { return true; }
    std::vector<StoredTime> StoredTimes() override;

private:
    bool _popupShown = false;
};

class InfiniteLivesAdPopupView : public BasePopupView {
public:
    Items _items;
    Ref<PackageViewV2> _packageView;
    Ref<ExtendedButton> watchAdBtn;
    Ref<Label> _text;

    BOOST_DESCRIBE_CLASS(InfiniteLivesAdPopupView, (BasePopupView), (_items, _packageView, watchAdBtn, _text),
                         (), ())
};

class InfiniteLivesAdPopupController : public BasePopupController<InfiniteLivesAdPopupView> {
public:
    InfiniteLivesAdPopupController() { DefaultAssetName = "InfiniteLivesAdPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void Watch();
};

}  // namespace vantrel
