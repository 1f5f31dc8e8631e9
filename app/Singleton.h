#pragma once

#include <utility>

namespace app {

/// For a service that plain functions must find, such as those which scripts call. It is made and owned like any other
/// object, so it gets what it needs through its constructor.
template<class T> class Singleton {
public:
    static T* getInstance() { return static_cast<T*>(s_instance); }   // the newest that lives, or null

protected:
    Singleton() : _before(std::exchange(s_instance, this)) {}
    ~Singleton()
    {
        Singleton** link = &s_instance;
        while (*link != this) link = &(*link)->_before;   // they may die in any order
        *link = _before;
    }
    Singleton(const Singleton&) = delete;

private:
    static inline Singleton* s_instance = nullptr;
    Singleton* _before;
};

}
