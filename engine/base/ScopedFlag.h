#pragma once

#include <utility>

namespace cc {

/// Sets a flag for the current scope, and then restores its value.
///
/// Functions that descend through nodes use `wasSet` to stop at a cycle. A script can create one: it can move an
/// armature below a node that one of its bones shows, or clip a node with a stencil that contains the node.
class ScopedFlag {
public:
    explicit ScopedFlag(bool& flag) : _flag(flag), _wasSet(std::exchange(flag, true)) {}
    ~ScopedFlag() { _flag = _wasSet; }
    ScopedFlag(const ScopedFlag&) = delete;

    bool wasSet() const { return _wasSet; }

private:
    bool& _flag;
    bool _wasSet;
};

}
