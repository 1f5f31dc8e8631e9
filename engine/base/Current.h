#pragma once

namespace cc {

/// Base class for objects that have an owner, but that other code finds by T::getInstance(): parts of the Director, such
/// as the Scheduler, and services of the app.
template<class T> class Current {
public:
    static T* getInstance() { return s_instance; }   // null while there is none
    void makeCurrent() { s_instance = static_cast<T*>(this); }

protected:
    Current() = default;
    ~Current()
    {
        if (s_instance == this) s_instance = nullptr;
    }

private:
    static inline T* s_instance = nullptr;
};

}
