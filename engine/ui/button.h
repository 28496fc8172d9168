#pragma once

#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/named_calls.h"
#include "engine/ui/selectable.h"

namespace vantrel {

/// Calls back when it is clicked: first what its view file names under "_onClick", then the listeners.
class Button : public Selectable {
public:
    Subscription AddListener(std::function<void()> onClick) { return _clicked.Add(std::move(onClick)); }
    /// Removes the listeners, but for those of the view file.
    void RemoveAllListeners() { _clicked.Clear(); }
    /// Clicks the button as a finger would, but also where none can reach it.
    void Click();
    void OnPointerClick(const PointerEvent& event) override;

private:
    std::vector<NamedListener> _onClick;
    Event<> _clicked;

    BOOST_DESCRIBE_CLASS(Button, (Selectable), (), (), (_onClick))
};

}  // namespace vantrel
