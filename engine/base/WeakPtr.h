#pragma once

#include "engine/base/Ref.h"

namespace cc {

/// Points to a counted object without keeping it, and turns null as soon as that begins to die. Parts point back to their
/// owners this way: a script can keep any part for longer than the whole.
template<class T> class WeakPtr {
public:
    WeakPtr() = default;
    WeakPtr(T* object) : _object(object), _life(object ? object->watchLife() : std::weak_ptr<void>()) {}

    T* get() const { return !_life.expired() && _object->getReferenceCount() > 0 ? _object : nullptr; }

private:
    T* _object = nullptr;
    std::weak_ptr<void> _life;
};

}
