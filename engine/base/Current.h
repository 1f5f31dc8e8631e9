#pragma once

namespace cc {

/// Base of a T of which the Director has one at a time. Whoever needs only that one asks T for it.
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
