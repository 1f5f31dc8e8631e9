#pragma once

namespace cc {

/// Base class for parts of the Director, such as the Scheduler. T::getInstance() returns the current one, so that code
/// can use it without the Director.
template<class T> class Current {
public:
    static T* getInstance() { return s_instance; }   // null while there is no Director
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
