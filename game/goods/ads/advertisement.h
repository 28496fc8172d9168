#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "framework/ads/ad_network.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/platform/back_handle_service.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class AdvertisementView : public BaseView {
public:
    Ref<ExtendedButton> _closeButton;
    Ref<SceneObject> _gift;  ///< the sign that one pays
    Ref<Image> _countdown;
    Ref<Label> _secondsLeft;
    std::vector<Ref<SceneObject>> _scenes;  ///< what is in the island of one grows up, one after the other

    static constexpr FieldNote fieldNotes[] = {{.field = "_scenes", .least = 1}};

    BOOST_DESCRIBE_CLASS(AdvertisementView, (BaseView),
                         (_closeButton, _gift, _countdown, _secondsLeft, _scenes), (), ())
};

/// Plays an advertisement over the whole game. It ends by itself, or earlier with its cross
/// or the back key.
class AdvertisementController : public BaseViewController<AdvertisementView>,
                                public IBackHandleFeatureListener {
public:
    AdvertisementController(float seconds, bool isRewarded, IAdNetwork::OnClosed onClosed)
        : _seconds(seconds), _isRewarded(isRewarded), _onClosed(std::move(onClosed)) {}

    BackHandleResult OnBackButtonPressed() override;

protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override;

private:
    void Grow(SceneObject& things);
    void End(AdEnd end);

    const float _seconds;
    const bool _isRewarded;
    IAdNetwork::OnClosed _onClosed;
};

}  // namespace vantrel
