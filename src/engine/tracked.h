// Weak references, which know whether their target still exists.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// Base of objects that a Weak can refer to and that can own event handlers. Main thread only.
class Tracked {
public:
    Tracked();
    ~Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

    bool IsDestroyed() const { return _destroyed; }

protected:
    void ForgetHandles(); // makes every Weak to this object null

    // Set by Destroy. From then on, Weak::Live returns null, but Weak::Get still returns the object until it is
    // released.
    bool _destroyed = false;

private:
    template<class T> friend class Weak;

    uint32_t _slot;
    uint32_t _generation;
};

namespace detail {
// The current generation of each slot. Each Tracked object has a slot, which is reused after the object's end. A Weak
// is valid as long as its slot still has the generation that the Weak remembers.
extern std::vector<uint32_t> trackedGenerations;
}

// A reference that may outlive its target. Live() returns null as soon as the target is marked as destroyed, Get() only
// once the scene has released the target, see Scene::RunFrame. A Weak may be copied on any thread, but used only on the
// main thread.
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
