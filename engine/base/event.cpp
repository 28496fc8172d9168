#include "engine/base/event.h"

namespace vantrel {

namespace detail {

uint64_t EventSlots::Add(std::unique_ptr<AnyCallback> callback) {
    _slots.push_back({++_lastId, std::move(callback)});
    return _lastId;
}

void EventSlots::Remove(uint64_t id) {
    for (Slot& slot : _slots) {
        if (slot.id == id) slot.id = 0;
    }
    Tidy();
}

void EventSlots::RemoveAll() {
    for (Slot& slot : _slots) slot.id = 0;
    Tidy();
}

void EventSlots::Raise(Call call, const void* context) {
    ++_raising;
    const size_t count = _slots.size();
    for (size_t i = 0; i < count; ++i) {
        // Stays in its place while the list grows.
        const AnyCallback& callback = *_slots[i].callback;
        if (_slots[i].id != 0) Guard("event callback", [&] { call(context, callback); });
    }
    if (--_raising == 0 && _hasGaps) Compact();
}

void EventSlots::Tidy() {
    _hasGaps = true;
    if (_raising == 0) Compact();
}

void EventSlots::Compact() {
    _hasGaps = false;
    std::vector<Slot> left, kept;  // `left` ends last: what a dying callback owned may unsubscribe in turn
    for (Slot& slot : _slots) (slot.id == 0 ? left : kept).push_back(std::move(slot));
    _slots = std::move(kept);
}

}  // namespace detail

Subscription& Subscription::operator=(Subscription&& other) noexcept {
    if (this != &other) {
        End();
        _slots = std::move(other._slots);
        _id = other._id;
    }
    return *this;
}

void Subscription::End() {
    if (const auto slots = std::exchange(_slots, {}).lock()) slots->Remove(_id);
}

Subscriptions::Subscriptions() = default;
Subscriptions::Subscriptions(Subscriptions&&) noexcept = default;
Subscriptions& Subscriptions::operator=(Subscriptions&&) noexcept = default;
Subscriptions::~Subscriptions() = default;

void Subscriptions::push_back(Subscription subscription) { _list.push_back(std::move(subscription)); }
void Subscriptions::clear() { _list.clear(); }

}  // namespace vantrel
