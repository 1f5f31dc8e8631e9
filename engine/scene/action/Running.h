#pragma once

#include <map>
#include <optional>
#include <ranges>

namespace cc {

class Node;

/// A member of actions that change a node temporarily, such as Blink. It lists all such actions of a node, so that none
/// of them mistakes the change by another one for the node's own state.
template<class T> class Running {
public:
    Running() = default;
    Running(const Running&) {}   // a copy hasn't started
    ~Running() { end(); }

    void begin(const Node* node, const T* action)
    {
        end();
        _entry = _all.emplace(node, action);
    }
    void end()
    {
        if (_entry) _all.erase(*_entry);
        _entry.reset();
    }
    static auto on(const Node* node)   // in the order in which they have started
    {
        const auto [first, last] = _all.equal_range(node);
        return std::ranges::subrange(first, last) | std::views::values;
    }

private:
    using Actions = std::multimap<const Node*, const T*>;
    static inline Actions _all;
    std::optional<typename Actions::iterator> _entry;
};

}
