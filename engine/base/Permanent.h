#pragma once

namespace cc {

/// Base class of single instances that are never destroyed, because other threads or destructors use them until the
/// process ends. The first call of getInstance creates the instance, on any thread.
template<class T> class Permanent {
public:
    static T* getInstance()
    {
        static T* const instance = new T;
        return instance;
    }

protected:
    Permanent() = default;
    Permanent(const Permanent&) = delete;
    ~Permanent() = default;
};

}
