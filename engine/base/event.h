#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/log.h"

namespace vantrel {

namespace detail {

struct AnyCallback {
    virtual ~AnyCallback() = default;
};

/// The listeners of an event of any type. Out of line, since there are hundreds of events.
class EventSlots {
public:
    uint64_t Add(std::unique_ptr<AnyCallback> callback);
    void Remove(uint64_t id);
    void RemoveAll();
    bool IsEmpty() const { return _slots.empty(); }

    using Call = void (*)(const void* context, const AnyCallback& callback);
    void Raise(Call call, const void* context);

private:
    struct Slot {
        uint64_t id;  ///< 0 once its holder has left
        std::unique_ptr<AnyCallback> callback;
    };

    void Tidy();
    void Compact();

    std::vector<Slot> _slots;
    uint64_t _lastId = 0;
    int _raising = 0;
    bool _hasGaps = false;
};

}  // namespace detail

/// A place in an event's list of callbacks. It is given up when this value ends.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(std::weak_ptr<detail::EventSlots> slots, uint64_t id) : _slots(std::move(slots)), _id(id) {}
    Subscription(Subscription&& other) noexcept = default;
    Subscription& operator=(Subscription&& other) noexcept;
    ~Subscription() { End(); }

    void End();

private:
    std::weak_ptr<detail::EventSlots> _slots;
    uint64_t _id = 0;
};

/// Everything its holder has subscribed to; all of it ends with the holder.
class Subscriptions {
public:
    Subscriptions();
    Subscriptions(Subscriptions&&) noexcept;
    Subscriptions& operator=(Subscriptions&&) noexcept;
    ~Subscriptions();

    void push_back(Subscription subscription);
    void clear();
    size_t size() const { return _list.size(); }

private:
    std::vector<Subscription> _list;
};

/// Calls everybody who subscribed, in the order in which they did.
///
/// Callbacks may subscribe, unsubscribe and even destroy the event while it is raised. Those that have left
/// are not called any more, and new ones wait for the next raise. If a callback throws, that is logged, and
/// the others are still called.
template <class... Args>
class Event {
public:
    using Callback = std::function<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    Subscription Add(Callback callback) {
        if (!_slots) _slots = std::make_shared<detail::EventSlots>();
        return {_slots, _slots->Add(std::make_unique<Listener>(std::move(callback)))};
    }

    void Raise(Args... args) const {
        if (IsEmpty()) return;
        const auto tell = [&](const detail::AnyCallback& listener) {
            static_cast<const Listener&>(listener).callback(args...);
        };
        const auto slots = _slots;  // a callback may destroy the event
        slots->Raise(
            [](const void* context, const detail::AnyCallback& listener) {
                (*static_cast<decltype(&tell)>(context))(listener);
            },
            &tell);
    }

    void Clear() {
        if (_slots) _slots->RemoveAll();
    }

    bool IsEmpty() const { return !_slots || _slots->IsEmpty(); }

private:
    struct Listener final : detail::AnyCallback {
        explicit Listener(Callback c) : callback(std::move(c)) {}
        Callback callback;
    };

    std::shared_ptr<detail::EventSlots> _slots;
};

}  // namespace vantrel
