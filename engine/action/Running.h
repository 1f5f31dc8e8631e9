#pragma once

#include <utility>
#include <vector>

namespace cc {

/// A member of actions that change a node for a while only. With it they find each other, so that none takes the change
/// of another for the node's own look.
template<class T> class Running {
public:
    Running() = default;
    Running(const Running&) {}   // a copy hasn't started
    ~Running() { end(); }

    void begin(const T* action)
    {
        if (!std::exchange(_action, action)) _all.push_back(action);
    }
    void end()
    {
        if (const T* action = std::exchange(_action, nullptr)) std::erase(_all, action);
    }
    static const std::vector<const T*>& all() { return _all; }

private:
    static inline std::vector<const T*> _all;
    const T* _action = nullptr;
};

}
