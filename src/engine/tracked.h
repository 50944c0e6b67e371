// Handles that know when the other side is gone.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// Anything that can be pointed to by a Weak and own subscriptions to events. Main thread only.
class Tracked {
public:
    Tracked();
    ~Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

    bool IsDestroyed() const { return _destroyed; }

protected:
    void ForgetHandles(); // every Weak to this reads as nothing from now on

    bool _destroyed = false; // marked; handles still resolve until the release point

private:
    template<class T> friend class Weak;

    uint32_t _slot;
    uint32_t _generation;
};

namespace detail {
// One generation a slot; a handle is good while the generation it remembers stands there.
extern std::vector<uint32_t> trackedGenerations;
}

// A reference that may outlive what it points to. Plain reads give nothing from the release point on, Live() already
// from the moment the other side was destroyed. It may be copied on any thread, but read on the main thread only.
template<class T> class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* target) : _target(target) {
        if (target) {
            const Tracked& tracked = *target;
            _slot = tracked._slot;
            _generation = tracked._generation;
        }
    }
    Weak(T& target) : Weak(&target) {}
    template<class Derived>
        requires std::is_convertible_v<Derived*, T*>
    Weak(const Weak<Derived>& other) : Weak(other.Get()) {}

    T* Get() const { return _target && detail::trackedGenerations[_slot] == _generation ? _target : nullptr; }
    T* Live() const {
        T* target = Get();
        return target && !target->IsDestroyed() ? target : nullptr;
    }

    explicit operator bool() const { return Get(); }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    bool operator==(const Weak& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }

private:
    T* _target = nullptr;
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

}
