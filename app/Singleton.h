#pragma once

#include <utility>

namespace app {

/// For a service that global functions have to find, such as the functions that scripts call. It is created and owned
/// like any other object, so it gets its dependencies through its constructor.
template<class T> class Singleton {
public:
    static T* getInstance() { return static_cast<T*>(s_instance); }   // the newest instance, or null

protected:
    Singleton() : _before(std::exchange(s_instance, this)) {}
    ~Singleton()
    {
        Singleton** link = &s_instance;
        while (*link != this) link = &(*link)->_before;   // instances may be destroyed in any order
        *link = _before;
    }
    Singleton(const Singleton&) = delete;

private:
    static inline Singleton* s_instance = nullptr;
    Singleton* _before;
};

}
