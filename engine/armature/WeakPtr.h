#pragma once

#include <memory>

namespace ccs {

/// A second base for counted objects that a WeakPtr can point to.
class Watchable {
public:
    Watchable() = default;
    Watchable(const Watchable&) = delete;
    std::weak_ptr<void> watch() const { return _life; }

private:
    std::shared_ptr<void> _life = std::make_shared<char>();
};

/// Points to an object without keeping it, and turns null when that dies. The parts of an armature point back to their
/// owners this way: a script can keep any part for longer than the whole.
template<class T> class WeakPtr {
public:
    WeakPtr() = default;
    WeakPtr(T* object) : _object(object), _life(object ? object->watch() : std::weak_ptr<void>()) {}

    T* get() const { return !_life.expired() && _object->getReferenceCount() > 0 ? _object : nullptr; }

private:
    T* _object = nullptr;
    std::weak_ptr<void> _life;
};

}
