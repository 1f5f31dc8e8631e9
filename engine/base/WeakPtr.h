#pragma once

#include "engine/base/Ref.h"

namespace cc {

/// Points to a reference-counted object without owning it. Becomes null as soon as the destruction of the object
/// begins. Parts point back to their owners with it, because a script can keep a part longer than its owner exists.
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
