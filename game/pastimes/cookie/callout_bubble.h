#pragma once

#include "framework/ui/base_view.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

/// What somebody says to the player, in a bubble beside them.
class CalloutBubble : public BaseView {
public:
    /// Says one of these keys of the texts, by chance, and not the same as last time. Without any, the bubble
    /// goes.
    void Say(const std::vector<std::string>& callouts);

private:
    Ref<ExtendedText> _callout;
    std::string _lastSaid;

    BOOST_DESCRIBE_CLASS(CalloutBubble, (BaseView), (), (), (_callout))
};

}  // namespace vantrel
