#pragma once

#include <utility>

#include "engine/base/event.h"

namespace vantrel {

/// The base of classes that listen to events. Their callbacks end with them, and so does everything else that
/// was bound to their life.
class Listener {
public:
    /// Calls back at each event. `source` is an event, or something with an `AddListener`, such as a button.
    template <class TSource, class TCallback>
    void Listen(TSource&& source, TCallback callback) {
        if constexpr (requires { source.Add(std::move(callback)); }) {
            Keep(source.Add(std::move(callback)));
        } else {
            Keep(source->AddListener(std::move(callback)));
        }
    }
    void Keep(Subscription subscription) { _subscriptions.push_back(std::move(subscription)); }

protected:
    void StopListening() { _subscriptions.clear(); }

private:
    Subscriptions _subscriptions;
};

}  // namespace vantrel
