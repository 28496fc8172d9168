#pragma once

#include "engine/scene/links.h"
#include "framework/platform/back_handle_service.h"
#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

/// Lets the player choose one of several texts. A touch opens the list of all, and a touch in there chooses.
/// A touch elsewhere and the back key close the list; the latter not what it lies in.
class Dropdown : public BaseView, public IBackHandleFeatureListener {
public:
    /// The number of the chosen text; the first is 0.
    size_t Value() const { return _value; }

    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;
    BackHandleResult OnBackButtonPressed() override;

private:
    void Open(bool isOpen);
    void Choose(size_t value);

    std::vector<std::string> _options;  ///< keys of texts
    Ref<ExtendedButton> _button;
    Ref<ExtendedText> _caption;
    Ref<SceneObject> _list;
    Ref<ExtendedButton> _row;  ///< copied for each option
    size_t _value = 0;
    Subscriptions _clicks;

    BOOST_DESCRIBE_CLASS(Dropdown, (BaseView), (), (), (_options, _button, _caption, _list, _row))
};

}  // namespace vantrel
