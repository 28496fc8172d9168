#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/log.h"

namespace vantrel {

namespace detail {
struct EventSlots {
    virtual ~EventSlots() = default;
    virtual void Remove(uint64_t id) = 0;
};
}  // namespace detail

/// A place in an event's list of callbacks. It is given up when this value ends.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(std::weak_ptr<detail::EventSlots> slots, uint64_t id) : _slots(std::move(slots)), _id(id) {}
    Subscription(Subscription&& other) noexcept : _slots(std::move(other._slots)), _id(other._id) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            End();
            _slots = std::move(other._slots);
            _id = other._id;
        }
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (const auto slots = std::exchange(_slots, {}).lock()) slots->Remove(_id);
    }

private:
    std::weak_ptr<detail::EventSlots> _slots;
    uint64_t _id = 0;
};

/// Everything its holder has subscribed to; all of it ends with the holder.
using Subscriptions = std::vector<Subscription>;

/// Calls everybody who subscribed, in the order in which they did.
///
/// Callbacks may subscribe, unsubscribe and even destroy the event while it is raised: whoever has left is
/// not called any more, whoever comes in waits for the next raise. A callback that throws is logged, and the
/// others are still called.
template <class... Args>
class Event {
public:
    using Callback = std::function<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    Subscription Add(Callback callback) {
        if (!_slots) _slots = std::make_shared<Slots>();
        _slots->list.push_back({++_slots->lastId, std::move(callback)});
        return {_slots, _slots->lastId};
    }

    void Raise(Args... args) const {
        if (IsEmpty()) return;
        const std::shared_ptr<Slots> slots = _slots;
        ++slots->raising;
        const size_t count = slots->list.size();
        for (size_t i = 0; i < count; ++i) {
            const Slot& slot = slots->list[i];
            if (slot.id != 0) Guard("event callback", [&] { slot.callback(args...); });
        }
        if (--slots->raising == 0 && slots->hasGaps) slots->Compact();
    }

    void Clear() {
        if (!_slots) return;
        for (Slot& slot : _slots->list) slot.id = 0;
        _slots->Tidy();
    }

    bool IsEmpty() const { return !_slots || _slots->list.empty(); }

private:
    struct Slot {
        uint64_t id;  ///< 0 once its holder has left
        Callback callback;
    };

    struct Slots final : detail::EventSlots {
        std::deque<Slot> list;  ///< keeps its elements in place while a running callback adds to it
        uint64_t lastId = 0;
        int raising = 0;
        bool hasGaps = false;

        void Remove(uint64_t id) override {
            for (Slot& slot : list) {
                if (slot.id == id) slot.id = 0;
            }
            Tidy();
        }
        void Tidy() {
            hasGaps = true;
            if (raising == 0) Compact();
        }
        void Compact() {
            hasGaps = false;
            std::deque<Slot> left;  // ends last: what a dying callback owned may unsubscribe in turn
            for (size_t i = 0; i < list.size();) {
                if (list[i].id != 0) {
                    ++i;
                    continue;
                }
                left.push_back(std::move(list[i]));
                list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
            }
        }
    };

    std::shared_ptr<Slots> _slots;
};

}  // namespace vantrel
