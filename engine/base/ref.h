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

    bool IsGone() const { return _block && !_block->alive; }

protected:
    virtual ~Tracked() {
        MarkGone();
        ControlBlock::Release(_block);
    }

    /// From now on every `Ref` to this answers none.
    void MarkGone() const { Control()->alive = false; }

private:
    template <class T>
    friend class Ref;

    /// What `Ref`s share. It lives until the last one and the object are gone.
    struct ControlBlock {
        int refCount = 1;
        bool alive = true;

        static void Release(ControlBlock* block) {
            if (block && --block->refCount == 0) Delete(block);
        }
        static void Delete(ControlBlock* block);
    };

    ControlBlock* Control() const {
        if (!_block) _block = new ControlBlock;
        return _block;
    }

    mutable ControlBlock* _block = nullptr;
};

/// A weak pointer: it turns empty when its target is gone. Only for the main thread.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target), _block(target ? Hold(target->Control()) : nullptr) {}
    Ref(T& target) : Ref(&target) {}
    Ref(const Ref& other) : _target(other._target), _block(Hold(other._block)) {}
    Ref(Ref&& other) noexcept
        : _target(std::exchange(other._target, nullptr)), _block(std::exchange(other._block, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(_target, other._target);
        std::swap(_block, other._block);
        return *this;
    }
    ~Ref() { Tracked::ControlBlock::Release(_block); }

    T* Get() const { return _block && _block->alive ? _target : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    static Tracked::ControlBlock* Hold(Tracked::ControlBlock* block) {
        if (block) ++block->refCount;
        return block;
    }

    T* _target = nullptr;
    Tracked::ControlBlock* _block = nullptr;
};

}  // namespace vantrel
