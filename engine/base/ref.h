#pragma once

#include <type_traits>
#include <utility>

namespace vantrel {

/// The base of everything that a `Ref` can point to: scene objects, their components, controllers.
///
/// It can be gone before it is deleted: a destroyed scene object answers "gone" from the call on and is
/// deleted at the end of the frame.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

    bool IsGone() const { return _life && !_life->alive; }

protected:
    virtual ~Tracked() {
        MarkGone();
        Life::Release(_life);
    }

    /// From now on every `Ref` to this answers none.
    void MarkGone() const { Mark()->alive = false; }

private:
    template <class T>
    friend class Ref;

    /// What a `Ref` holds on to. It lives until the last `Ref` to the object is gone.
    struct Life {
        int holders = 1;
        bool alive = true;

        static void Release(Life* life) {
            if (life && --life->holders == 0) Delete(life);
        }
        static void Delete(Life* life);
    };

    Life* Mark() const {
        if (!_life) _life = new Life;
        return _life;
    }

    mutable Life* _life = nullptr;
};

/// A pointer that turns empty when its target is gone. Only for the main thread.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target), _life(target ? Hold(target->Mark()) : nullptr) {}
    Ref(T& target) : Ref(&target) {}
    Ref(const Ref& other) : _target(other._target), _life(Hold(other._life)) {}
    Ref(Ref&& other) noexcept
        : _target(std::exchange(other._target, nullptr)), _life(std::exchange(other._life, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(_target, other._target);
        std::swap(_life, other._life);
        return *this;
    }
    ~Ref() { Tracked::Life::Release(_life); }

    T* Get() const { return _life && _life->alive ? _target : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    static Tracked::Life* Hold(Tracked::Life* life) {
        if (life) ++life->holders;
        return life;
    }

    T* _target = nullptr;
    Tracked::Life* _life = nullptr;
};

}  // namespace vantrel
